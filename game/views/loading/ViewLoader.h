#pragma once
#include "game/views/loading/ViewTransition.h"

namespace Velmora {

/// Takes one page change from its begin to its end, behind a transition that hangs on it.
class ViewLoader : public Component {
 public:
  static void Describe(ClassTable& table);

  /// Attaches the one that suits the change. Without any, the pages change at once.
  void SetViewTransition(ViewTransitionType type);
  Ref<ViewTransition> GetViewTransition() const { return viewTransition; }

  void StartLoader(TransitionPlan plan);
  /// The new page is ready.
  void EndLoader();

 private:
  Ref<ViewTransition> viewTransition;
  /// Of a change without a transition.
  Callback<> completionCallback;
};

}  // namespace Velmora
