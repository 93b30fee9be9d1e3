#pragma once
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/AssetSource.h"

namespace Velmora {

class Archive;
class LoadQueue;
class SpriteCollection;
class Texture;

constexpr std::size_t MAX_BUNDLE_BYTES = 512 << 20;

/// A text, or a file of any kind as it was packed.
struct TextAsset {
  /// The last part of its path, without ending.
  std::string name;
  std::string text;
};

/// Packed assets: each a Texture, SpriteCollection, SoundClip or TextAsset. Their paths begin in the bundle's
/// own folder or with "Assets/Bundles/<its name>/"; letter case is ignored, and the ending may be left out.
/// An asset asked for twice is the same one. It outlives the bundle for as long as somebody holds it: letting
/// go of the bundle is all there is to unloading.
class Bundle final : public AssetSource, public std::enable_shared_from_this<Bundle> {
 public:
  /// None when the bytes are no sound bundle.
  static std::shared_ptr<Bundle> Open(std::string bytes);
  static std::shared_ptr<Bundle> OpenFile(const std::string& file);
  ~Bundle() override;

  bool Contains(std::string_view path) const;
  /// All whose paths start so, as they are written.
  std::vector<std::string> PathsIn(std::string_view folder) const;
  std::optional<std::string> Text(std::string_view path) override;
  using AssetSource::Asset;
  std::shared_ptr<void> Asset(const std::type_info& type, std::string_view path) override;
  /// Reads beside the frames. `done` is always called, with none when there is no such asset.
  template <class T>
  void LoadLater(LoadQueue& queue, std::string_view path, std::function<void(std::shared_ptr<T>)> done) {
    LoadLater(queue, typeid(T), path, [done = std::move(done)](std::shared_ptr<void> asset) {
      done(std::static_pointer_cast<T>(std::move(asset)));
    });
  }
  /// Forgets the assets that nobody else holds, and the pixels that were unpacked in vain.
  void ReleaseUnused();

 private:
  enum class Kind { Text, Texture, Sprites, Sound };
  struct Key {
    size_t entry;
    Kind kind;
    auto operator<=>(const Key&) const = default;
  };
  struct Loaded {
    std::shared_ptr<void> asset;
    std::string fault;
  };

  Bundle() = default;
  static std::shared_ptr<Bundle> Make(std::unique_ptr<Archive> archive);
  void LoadLater(LoadQueue& queue, const std::type_info& type, std::string_view path,
                 std::function<void(std::shared_ptr<void>)> done);
  static std::optional<Kind> KindOf(const std::type_info& type);
  static Kind KindOf(std::string_view ending);
  static std::set<Texture*> TexturesOf(Kind kind, void* asset);
  std::string FullPath(std::string_view path) const;
  /// The entry of exactly this path, or else the first that has another ending of the kind.
  std::optional<Key> Find(std::string_view path, std::optional<Kind> kind) const;
  /// On any thread.
  Loaded Read(Key key) const;
  std::shared_ptr<void> MakeAsset(Key key) const;
  std::string Bytes(size_t entry) const;
  std::shared_ptr<SpriteCollection> MakeSprites(size_t entry) const;
  /// Keeps what was read, unless another load was faster.
  std::shared_ptr<void> Keep(Key key, Loaded read);

  std::unique_ptr<Archive> archive;
  std::string root;                                    // "assets/bundles/main/"
  std::map<std::string, size_t, std::less<>> entries;  // by path in small letters
  std::map<Key, std::shared_ptr<void>> loaded;         // none for what is damaged
  std::set<Texture*> undrawn;                          // at the last release; only compared
};

/// What is built into the application: the file "resources.bundle" that is shipped with it.
class Resources final : public AssetSource {
 public:
  Resources();

  std::shared_ptr<Bundle> bundle;

  using AssetSource::Asset;
  std::optional<std::string> Text(std::string_view path) override {
    return bundle ? bundle->Text(path) : std::nullopt;
  }
  std::shared_ptr<void> Asset(const std::type_info& type, std::string_view path) override {
    return bundle ? bundle->Asset(type, path) : nullptr;
  }
};

}  // namespace Velmora
