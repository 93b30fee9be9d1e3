/*
 * Builds a popup out of its configuration while it is still invisible. Initialize starts coBuild,
 * which loads the decorators one after another, lays out title, frame and close button, and sets
 * Initialized. Meanwhile coAnimateIn holds the body at scale zero and polls that flag, so the two
 * tasks meet there. A failed load never sets it: the callback is told and the dialog is taken off
 * the list instead.
 */
#include "game/popups/PopupDialog.h"

#include <fmt/format.h>

#include "engine/draw/sprites/Sprite.h"
#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "engine/world/World.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/time/ProgressLimit.h"
#include "game/localization/Language.h"
#include "game/menus/decorators/DecoratorFactory.h"

namespace Velmora {
namespace {

constexpr double SECONDS_UNTIL_ALERT = 1, MOST_SECONDS_WITHOUT_PROGRESS = 16;
constexpr float ALERT_CLOSING_SECONDS = 0.35f;

/// From the upper right corner of the content, and from the middle of its upper edge.
struct Offsets {
  float closeButton, title;
};
constexpr Offsets FRAMED{15, -10}, BARE{0, -22};
constexpr float CLOSE_BUTTON_Z = -8, TITLE_Z = -7;
constexpr Vector2 FRAME_BORDERS{68, 72};

/// It goes however the wait ends, also with the dialog.
struct LoadingAlert {
  explicit LoadingAlert(Ref<Dialog> popup) {
    EventManager::OnShowWaitingAlert(false, Localized("POPUP_LOADING"), [popup](Ref<Dialog> alert) {
      if (!alert) return;
      // The back key is meant for what the player waits for.
      alert->cancelCallback = [popup](Ref<Dialog>) {
        if (popup) DialogManager::GetInstance()->RemoveDialogFromList(popup);
      };
    });
  }
  ~LoadingAlert() { EventManager::OnHideWaitingAlert({}); }
};

}  // namespace

void PopupDialog::Describe(ClassTable& table) {
  Dialog::Describe(table);
  table.Fields<&PopupDialog::DialogTitle, &PopupDialog::defaultCloseButton, &PopupDialog::dialogFrame,
               &PopupDialog::Body>();
}

void PopupDialog::Initialize(std::shared_ptr<const PopupExperience> toShow, Callback<> shown) {
  if (experience) return;
  experience = std::move(toShow);
  tellShown = std::move(shown);
  GetManager()->StartTask(coBuild());
}

FrameTask PopupDialog::coBuild() {
  if (!co_await coLoadDecorators()) {
    KQLog::LogError(fmt::format("Issue downloading assets for Popup dialog experience {}, closing dialog",
                                experience->Id));
    // A failed load counts as shown too, so coShowIfDue in the popup manager records the trigger
    // instead of waiting on.
    tellShown();
    co_return GetManager()->RemoveDialogFromList(this);
  }
  LayOut();
  Object()->SetLayerBelow(CommonConfig::LAYER_INDEX_TOPUI);
  for (const Ref<IDecoratorBuilder>& builder : decoratorBuilders) builder->DecoratorActivated();
  // Last, because it lets coAnimateIn go on, which must find the layout done.
  Initialized = true;
}

Task<bool> PopupDialog::coLoadDecorators() {
  // One deadline for all decorators together: if the first takes 0.6 seconds, the alert comes 0.4
  // seconds into the second. The limit on standing still starts afresh with each loader.
  const double alertTime = RealTime() + SECONDS_UNTIL_ALERT;
  std::optional<LoadingAlert> alert;
  for (const auto& decorator : experience->BuildDefinition.PopupAssets) {
    const auto builder = The<DecoratorFactory>().CreateAndAddDecoratorBuilderToSceneObject(decorator, Body);
    if (builder) decoratorBuilders.push_back(builder);
    const Ref<DecoratorLoader> loader = builder.As<DecoratorLoader>();
    if (!loader) continue;
    ProgressLimit limit(MOST_SECONDS_WITHOUT_PROGRESS);
    while (!loader->IsLoadOver() && !limit.IsOver(loader->AssetLoadingPercentage())) {
      if (!alert && RealTime() >= alertTime) alert.emplace(this);
      co_await NextFrame();
    }
    // Also reached when the limit ran out, so a stalled loader fails the whole popup; leaving here
    // destroys the alert.
    if (!loader->AreAssetsLoaded()) co_return false;
  }
  if (alert) {
    alert.reset();
    // Gives the alert time to close before the parts appear; a quick load that never raised it
    // goes on at once.
    co_await RealSeconds(ALERT_CLOSING_SECONDS);
  }
  // Not one by one: a film would begin unseen.
  for (const Ref<IDecoratorBuilder>& builder : decoratorBuilders) {
    if (const auto loader = builder.As<DecoratorLoader>()) loader->ShowAsset();
  }
  co_return true;
}

void PopupDialog::LayOut() {
  const PopupBuildDefinition& definition = experience->BuildDefinition;
  const Offsets offsets = definition.UseDialogFrame ? FRAMED : BARE;
  // Half the frame, as positions count from its middle. A framed popup of 1024 by 1024 has its
  // corner at 512, 512, the close button at 527, 527, the title at height 502 and a frame sprite
  // of 1092 by 1096.
  const Vector2 corner = definition.FrameSize * 0.5f;
  defaultCloseButton->SetActive(definition.UseDefaultCloseButton);
  defaultCloseButton->SetLocalPosition(
      {corner.x + offsets.closeButton, corner.y + offsets.closeButton, CLOSE_BUTTON_Z});
  DialogTitle->text = definition.TitleText;
  DialogTitle->Object()->SetActive(!definition.TitleText.empty());
  DialogTitle->Object()->SetLocalPosition({0, corner.y + offsets.title, TITLE_Z});
  dialogFrame->Object()->SetActive(definition.UseDialogFrame);
  dialogFrame->size = definition.FrameSize + FRAME_BORDERS;
}

FrameTask PopupDialog::coAnimateIn() {
  Body->SetLocalScale(0);
  co_await Until([this] { return Initialized; });
  hasComeIn = true;
  tellShown();
  TellAnalysts(experience->BuildDefinition.ST3ForView, "view");
  // Set only now, so a popup that is sent away before it was seen reports no close.
  cancelCallback = [this](Ref<Dialog>) { TellAnalysts(experience->BuildDefinition.ST3ForClose, "close"); };
  co_await Dialog::coAnimateIn();
}

void PopupDialog::TellAnalysts(const std::string& name, const char* what) const {
  if (name.empty()) return;
  UniversalAnalyticsManager::LogEvent(TrackingCommon::MarketingBlocker,
                                      {{"st2", experience->Id}, {"st3", name}, {"n", what}});
}

/// Other dialogs are simply there when they open upon one, or come back from under one. This one may not have
/// been built by then.
void PopupDialog::OnAnimateInComplete() { hasComeIn ? Dialog::OnAnimateInComplete() : AnimateIn(); }

}  // namespace Velmora
