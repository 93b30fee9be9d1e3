#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/tasks/FrameTask.h"
#include "engine/tasks/Owner.h"
#include "game/framework/Manager.h"

namespace Velmora {

struct StartUpInfo;

/// A kind of configuration that is fetched after log-in and then read from anywhere.
class ICachedDataController : public Owner {
 public:
  /// Answers whether the data has come. A failure is logged by the controller.
  virtual Task<bool> FetchData() = 0;
  /// Fetched again with every configuration, not only until it has come.
  virtual bool IsFetchedAgain() const { return false; }

 private:
  friend class CachedDataManager;
  bool hasCome = false;
};

/// The controllers of the first log-in: whoever has one adds the function that makes it.
struct CachedDataControllers {
  std::vector<std::function<Owned<ICachedDataController>(const StartUpInfo&)>> make;
};

/// Keeps the fetched configuration, by its controllers' classes.
class CachedDataManager : public Manager {
 public:
  static constexpr float FETCH_SECONDS = 60;

  static void Describe(ClassTable& table) { Manager::Describe(table); }
  static Ref<CachedDataManager> GetInstance() { return Manager::GetInstance<CachedDataManager>(); }

  /// Fetches all of them side by side. Only the first call does anything.
  FrameTask Init(std::vector<std::shared_ptr<ICachedDataController>> controllers);
  bool Initialized() const { return initialized; }
  /// What changes between sessions, and what hasn't come.
  FrameTask FetchAgain();
  bool HasAll() const;

  /// None when there is none; its data may still be under way.
  template <class T>
  std::shared_ptr<T> GetController() const {
    for (const auto& controller : dataControllers) {
      if (auto found = std::dynamic_pointer_cast<T>(controller)) return found;
    }
    return nullptr;
  }
  /// For data that isn't fetched at log-in: fetches it when it is first needed.
  template <class T>
  Task<std::shared_ptr<T>> coAddAndGetController() {
    if (auto found = GetController<T>()) co_return found;
    co_await coAddController(MakeOwned<T>());
    co_return GetController<T>();
  }
  /// It can be had at once, its data when this has ended.
  FrameTask coAddController(std::shared_ptr<ICachedDataController> controller);

 private:
  FrameTask coFetch(std::shared_ptr<ICachedDataController> controller);

  std::vector<std::shared_ptr<ICachedDataController>> dataControllers;
  bool initialized = false;
};

}  // namespace Velmora
