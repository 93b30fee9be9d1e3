#pragma once
#include <string>

#include "engine/tasks/FrameTask.h"
#include "engine/value/json/Json.h"
#include "game/framework/Manager.h"

namespace Velmora {

/// Writes larger values into the local storage, one at a time and outside the frame that has them.
/// The game doesn't use it yet.
class AsyncDiskWriteManager : public Manager {
 public:
  static void Describe(ClassTable& table) { Manager::Describe(table); }
  static Ref<AsyncDiskWriteManager> GetInstance() { return Manager::GetInstance<AsyncDiskWriteManager>(); }

  /// False, and nothing happens, while another is being written.
  bool StoreStringToDiskAsync(const std::string& key, const Json& data);
  static void StoreString(const std::string& key, const std::string& text);

 private:
  FrameTask coStore(std::string key, Json data);
  TaskHandle writing;
};

}  // namespace Velmora
