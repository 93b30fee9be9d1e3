#pragma once
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/ClassInfo.h"

namespace Velmora {

/// The component classes that templates can name: `The<ClassList>()`. Each folder adds its own in one
/// function:
///
///   void InstallUi(ClassList& classes) { classes.Add<BaseButton>(); }
class ClassList {
 public:
  template <class... Classes>
  void Add() {
    (Add(ClassOf<Classes>()), ...);
  }
  /// None when there is no such class; letter case counts.
  const ClassInfo* Find(std::string_view name) const;

  /// One sentence for each class whose `Describe` forgets to call its base's.
  std::vector<std::string> Faults() const;

 private:
  void Add(const ClassInfo& info);
  std::map<std::string_view, const ClassInfo*> classes;
};

}  // namespace Velmora
