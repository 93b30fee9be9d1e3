/*
 * Puts a JSON value into the key-value store and saves it, one frame after the request; the task
 * handle doubles as the guard against a second write.
 */
#include "game/framework/storage/AsyncDiskWriteManager.h"

#include "engine/storage/KeyValueStore.h"
#include "engine/world/World.h"
#include "game/framework/KQLog.h"

namespace Velmora {

bool AsyncDiskWriteManager::StoreStringToDiskAsync(const std::string& key, const Json& data) {
  if (writing.IsRunning()) return false;
  writing = StartTask(coStore(key, data));
  return true;
}

// Takes its own copies, as the caller's references may be gone when this resumes.
FrameTask AsyncDiskWriteManager::coStore(std::string key, Json data) {
  co_await NextFrame();
  StoreString(key, data.Write());
}

void AsyncDiskWriteManager::StoreString(const std::string& key, const std::string& text) {
  KeyValueStore& store = The<KeyValueStore>();
  store.SetText(key, text);
  if (store.Save() != SaveOutcome::StorageFull) return;
  KQLog::LogError("THE 1MB ALOTTED STORAGE SPACE HAS BEEN EXCEEDED: " + store.SaveError());
}

}  // namespace Velmora
