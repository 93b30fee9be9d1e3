#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "engine/draw/Picture.h"

namespace Velmora {

class Archive;
class LoadQueue;

/// A file as it was packed; its name is the last part of its path, without ending.
struct PackedFile {
  std::string name, bytes;
};
/// Templates, data assets, configurations and other texts.
struct TextAsset : PackedFile {};
struct SoundAsset : PackedFile {};
struct FontAsset : PackedFile {};

enum class AssetKind { Text, Texture, Sprites, Sound, Font };
template <class T>
constexpr AssetKind ASSET_KIND = T::none;
template <>
inline constexpr AssetKind ASSET_KIND<TextAsset> = AssetKind::Text;
template <>
inline constexpr AssetKind ASSET_KIND<Texture> = AssetKind::Texture;
template <>
inline constexpr AssetKind ASSET_KIND<SpriteCollection> = AssetKind::Sprites;
template <>
inline constexpr AssetKind ASSET_KIND<SoundAsset> = AssetKind::Sound;
template <>
inline constexpr AssetKind ASSET_KIND<FontAsset> = AssetKind::Font;

/// Packed assets, found by path: letter case is ignored, and so may the ending be where only one asset of the
/// kind has the path. An asset asked for twice is the same one. It outlives the bundle for as long as
/// somebody holds it; letting go of the bundle is all there is to unloading.
class Bundle : public std::enable_shared_from_this<Bundle> {
 public:
  /// None when the bytes are no sound bundle.
  static std::shared_ptr<Bundle> Open(std::string bytes);
  static std::shared_ptr<Bundle> OpenFile(const std::string& file);
  ~Bundle();

  bool Contains(std::string_view path) const;
  /// None when there is no such asset of that kind, or it is damaged.
  template <class T>
  std::shared_ptr<T> Load(std::string_view path) {
    return std::static_pointer_cast<T>(LoadNow(path, ASSET_KIND<T>));
  }
  /// Reads beside the frames. `done` is always called, with none when there is no such asset.
  template <class T>
  void LoadLater(LoadQueue& queue, std::string_view path, std::function<void(std::shared_ptr<T>)> done) {
    LoadLater(queue, path, ASSET_KIND<T>, [done = std::move(done)](std::shared_ptr<void> asset) {
      done(std::static_pointer_cast<T>(std::move(asset)));
    });
  }
  /// Forgets the assets that nobody else holds.
  void ReleaseUnused();

 private:
  struct Key {
    size_t entry;
    AssetKind kind;
    auto operator<=>(const Key&) const = default;
  };
  static constexpr size_t MISSING = size_t(-1);

  Bundle() = default;
  /// The entry of exactly this path, or else the first that has another ending of the kind.
  size_t Find(std::string_view path, AssetKind kind) const;
  std::shared_ptr<void> LoadNow(std::string_view path, AssetKind kind);
  void LoadLater(LoadQueue& queue, std::string_view path, AssetKind kind,
                 std::function<void(std::shared_ptr<void>)> done);
  /// On any thread.
  std::shared_ptr<void> Read(Key key) const;
  std::shared_ptr<SpriteCollection> ReadSprites(size_t entry) const;

  std::unique_ptr<Archive> archive;
  std::map<std::string, size_t, std::less<>> entries;  // by path in small letters
  std::map<Key, std::shared_ptr<void>> loaded;
};

/// What is built into the application, by path without ending. Without a bundle it has nothing.
class Resources {
 public:
  Resources() = default;
  explicit Resources(std::shared_ptr<Bundle> bundle) : bundle(std::move(bundle)) {}

  template <class T>
  std::shared_ptr<T> Load(std::string_view path) const {
    return bundle ? bundle->Load<T>(path) : nullptr;
  }

 private:
  std::shared_ptr<Bundle> bundle;
};

}  // namespace Velmora
