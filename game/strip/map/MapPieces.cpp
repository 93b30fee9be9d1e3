#include "game/strip/map/MapPieces.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/scene/ClassTable.h"
#include "game/framework/config/CommonConfig.h"
#include "game/fx/meshes/LineRenderers.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/social/ProfilePicController.h"
#include "game/social/facebook/FacebookManager.h"
#include "game/ui/buttons/BaseButton.h"

namespace Velmora {
namespace {

constexpr const char* STAR_SPRITES[] = {"Star_empty", "Star_bronze", "Star_silver", "Star_gold"};
constexpr float MASKED_ALPHA = 120 / 255.f;
constexpr float CONNECTOR_WIDTH = 45;

}  // namespace

void ChallengeDotController::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&ChallengeDotController::stars, &ChallengeDotController::lockIcon>();
}

void ChallengeDotController::Start() {
  Component::Start();
  if (const Ref<Sprite> sprite = Object()->Get<Sprite>()) sprite->color.a = shouldMask ? MASKED_ALPHA : 1;
  if (const Ref<BaseButton> button = Object()->Get<BaseButton>(); button && shouldMask)
    button->SetButtonEnabled(false);
}

void ChallengeDotController::SetLocked() {
  Object()->SetActive(true);
  ShowLocked(true);
}

void ChallengeDotController::SetStarCount(int starCount) {
  ShowLocked(false);
  if (std::size_t(starCount) < std::size(STAR_SPRITES)) stars->sprite = STAR_SPRITES[starCount];
}

void ChallengeDotController::ShowLocked(bool locked) {
  shouldMask = false;
  isLocked = locked;
  stars->Object()->SetActive(!locked);
  lockIcon->Object()->SetActive(locked);
  if (const Ref<BaseButton> button = Object()->Get<BaseButton>()) button->SetButtonEnabled(!locked);
}

void ChallengeConnector::BuildConnector(std::vector<Vector3> points, std::shared_ptr<Material> material) {
  const Ref<SceneObject> line = NewObject("ChallengeConnector", Object());
  line->layer = CommonConfig::LAYER_INDEX_STRIP;
  // A ribbon is sorted by the depth of its object.
  if (!points.empty()) line->SetLocalZ(points.front().z);
  for (Vector3& point : points) point.z = 0;
  renderedLine = line->Add<MeshLineRenderer>();
  renderedLine->material = std::move(material);
  renderedLine->lineWidth = CONNECTOR_WIDTH;
  renderedLine->DrawLine(std::move(points));
}

void MePinController::Awake() {
  Component::Awake();
  Object()->Get<BaseButton>()->ButtonPressedEvent.Subscribe(*this, [this] { ButtonPressedCallback(); });
}

void MePinController::Start() {
  Component::Start();
  const Ref<ProfilePicController> picture = Object()->FirstBelow<ProfilePicController>();
  const Ref<FacebookManager> facebook = FacebookManager::GetInstance();
  const int level = PlayerProgressManager::GetInstance()->currentLevel;
  if (facebook->IsLoggedIn() && facebook->CurrentUser())
    return picture->SetPlayerFacebookInfo(*facebook->CurrentUser(), level);
  picture->SetPlayerLevel(level);
  picture->ShowDefaultUserImage();
}

}  // namespace Velmora
