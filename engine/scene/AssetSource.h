#pragma once
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <typeinfo>

namespace Velmora {

/// The files of a bundle, or those built into the application, as templates need them. Paths are without
/// ending, and letter case doesn't count.
class AssetSource {
 public:
  virtual ~AssetSource() = default;
  /// The text of a template or a data asset; none when it isn't there.
  virtual std::optional<std::string> Text(std::string_view path) = 0;
  /// A Texture, a SpriteCollection, a sound ...; none when it isn't there.
  template <class T>
  std::shared_ptr<T> Asset(std::string_view path) {
    return std::static_pointer_cast<T>(Asset(typeid(T), path));
  }

 protected:
  virtual std::shared_ptr<void> Asset(const std::type_info& type, std::string_view path) = 0;
};

}  // namespace Velmora
