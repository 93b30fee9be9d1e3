#pragma once
#include <string>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "game/ui/layout/NinePointAnchor.h"

namespace Velmora {

template <class T>
class Task;
using FrameTask = Task<void>;

/// Base of what fills the screen: the main view, and the pages in it. Whoever shows one fetches its bundles,
/// lets it build itself, and calls the notices in their order.
class ViewController : public Component {
 public:
  static void Describe(ClassTable& table);

  /// Its corners, edges and middle, from which it hangs its parts.
  Ref<NinePointAnchor> viewAnchors;
  /// It is the one that the player sees.
  bool isViewActive = false;

  /// A copy, so far from one of its anchors. None gives none.
  Ref<SceneObject> InstantiateAndAnchorTemplate(Ref<SceneObject> source, NinePointAnchor::Location location,
                                                Vector3 offset = {}) const;

  /// The bundles without which it can't build itself.
  virtual std::vector<std::string> GetBundleDependencies() const { return {}; }
  /// Those that it can do without: voices, rules, what a tap may open later.
  virtual std::vector<std::string> GetAccessories() const;
  /// Fetches what is missing of both and unloads what nobody needs any more. A bundle that can't be had
  /// doesn't keep the others, and the wait ends when nothing that it needs has come for 60 seconds. Answers
  /// whether it can build itself.
  Task<bool> PrepareViewDependencies();

  /// Builds what it shows. It may go on with that when it is seen already.
  virtual FrameTask PrepareView();
  /// Whether it can be seen; until then the loading transition stays before it.
  bool IsInitialized() const { return isInitialized; }

  virtual void OnViewWillAppear() {}
  virtual void OnViewDidAppear() {}
  virtual void OnViewWillDisappear() {}
  virtual void OnViewDidDisappear() {}
  /// Ends what it has made.
  virtual void DestroyView() {}

  /// A named thing of its own was touched.
  virtual void OnObjectTapped(const std::string& objectName) {}
  /// Answers whether the key was meant for this view.
  virtual bool OnAndroidBackButtonPressed() { return false; }

  void Awake() override;

  /// Lets go of all pictures and sounds that nothing shows any more; what is destroyed now counts.
  static FrameTask CleanUpMemory();

 protected:
  /// To be called by `PrepareView`, once.
  void InitializationHasCompleted() { isInitialized = true; }

 private:
  bool isInitialized = false;
};

}  // namespace Velmora
