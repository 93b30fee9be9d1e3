#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/tasks/Callback.h"
#include "engine/tasks/FrameTask.h"
#include "game/store/purchase/IapProduct.h"

namespace Velmora {

using BuyCallback = Callback<const IapProduct&>;

/// The store's packs of chips, the largest in the first slot. Those for which there is no slot aren't shown.
class VendingStoreItemList : public Component {
 public:
  static void Describe(ClassTable& table);

  std::vector<Ref<SceneObject>> placementObjects;

  FrameTask coLoad(BuyCallback buy);
};

/// The same packs one below the other in the server's order, for a store whose bundle has rows for them.
class StoreItemList : public Component {
 public:
  static void Describe(ClassTable& table);
  static constexpr float ITEM_SPACING = 145;
  static constexpr Vector3 CONTAINER_POSITION{20, 0, 0};

  /// No pack stands out.
  bool useBasicContainerOnly = false;

  FrameTask coLoad(BuyCallback buy, std::string bundleName);
};

}  // namespace Velmora
