#pragma once
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeindex>
#include <utility>

#include "engine/scene/AssetSource.h"
#include "engine/scene/SceneObject.h"

namespace Velmora {

class Json;

/// A plain class that templates and data assets can fill: it has a `static void Describe(ClassTable&)`.
template <class T, class = void>
inline constexpr bool IS_RECORD = false;
template <class T>
inline constexpr bool IS_RECORD<T, std::void_t<decltype(T::Describe(std::declval<ClassTable&>()))>> = true;

/// A record's table; in ClassTable.h.
template <class T>
const ClassTable& TableOf();

/// The templates and data assets of one bundle, built of their texts when they are first asked for, and the
/// way to all other assets that they name. It ends when the bundle is unloaded, and its templates with it.
/// content/TEMPLATES.md describes the texts.
class TemplateLibrary {
 public:
  /// What isn't in the bundle is looked for in the library behind it: that of the built-in resources.
  explicit TemplateLibrary(AssetSource& files, TemplateLibrary* behind = nullptr);
  ~TemplateLibrary();
  TemplateLibrary(const TemplateLibrary&) = delete;
  TemplateLibrary& operator=(const TemplateLibrary&) = delete;

  /// To be copied into the scene; it is never there itself. None when there is no such template. What is
  /// wrong in its text is logged with path and line, and the rest is built.
  Ref<SceneObject> Template(std::string_view path);
  /// Somebody asked for this template before.
  bool IsBuilt(std::string_view path) const;
  /// A texture, a sprite collection, a sound; or a data asset, a record that all who ask for it share. None
  /// when there is none.
  template <class T>
  std::shared_ptr<T> Asset(std::string_view path) {
    static_assert(sizeof(T), "Include the header of the asset's type");
    std::shared_ptr<T> found;
    if constexpr (IS_RECORD<T>) {
      found = std::static_pointer_cast<T>(Data(
          path, typeid(T), &TableOf<T>, []() -> std::shared_ptr<void> { return std::make_shared<T>(); }));
    } else {
      found = files.Asset<T>(path);
    }
    return found || !behind ? found : behind->Asset<T>(path);
  }

 private:
  class TreeReader;
  struct Entry {
    SceneObject* top = nullptr;
    /// Its objects and components stand; then their fields do, too.
    bool isShaped = false, complete = false;
    /// Its text, while it is being built.
    const Json* json = nullptr;
  };

  const Entry* Find(std::string_view path);
  std::shared_ptr<void> Data(std::string_view path, const std::type_info& type, const ClassTable& (*table)(),
                             std::shared_ptr<void> (*make)());
  template <class Build>
  void ReadText(std::string_view path, std::string_view text, const Build& build);

  AssetSource& files;
  TemplateLibrary* const behind;
  /// So many are being built, each for the one before.
  int building = 0;
  std::map<std::string, Entry> templates;  // by path in small letters
  std::map<std::pair<std::string, std::type_index>, std::shared_ptr<void>> data;
};

}  // namespace Velmora
