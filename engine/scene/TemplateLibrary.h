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

/// A plain class that templates and data assets can fill: it has a `static void Describe(ClassTable&)`.
template <class T, class = void>
inline constexpr bool IS_RECORD = false;
template <class T>
inline constexpr bool IS_RECORD<T, std::void_t<decltype(T::Describe(std::declval<ClassTable&>()))>> = true;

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
  /// A texture, a sprite collection, a sound; or a data asset, a record that all who ask for it share. None
  /// when there is none.
  template <class T>
  std::shared_ptr<T> Asset(std::string_view path) {
    static_assert(sizeof(T), "Include the header of the asset's type");
    std::shared_ptr<T> found;
    if constexpr (IS_RECORD<T>) {
      found = std::static_pointer_cast<T>(
          Data(path, typeid(T), &T::Describe, [] { return std::make_shared<T>(); }));
    } else {
      found = files.Asset<T>(path);
    }
    return found || !behind ? found : behind->Asset<T>(path);
  }

 private:
  std::shared_ptr<void> Data(std::string_view path, const std::type_info& type, void (*describe)(ClassTable&),
                             std::shared_ptr<void> (*make)());

  AssetSource& files;
  TemplateLibrary* const behind;
  std::map<std::string, SceneObject*> templates;  // by path in small letters
  std::map<std::pair<std::string, std::type_index>, std::shared_ptr<void>> data;
};

}  // namespace Velmora
