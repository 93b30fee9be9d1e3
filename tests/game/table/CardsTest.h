/*
 * Builds a table's stage without the game around it and gives tests the means to move its hands.
 * SetTable has to come first: it loads the room, adds the controllers and fills table, dealer and
 * seat, on which the other helpers work. Deal, Hit and Split turn written cards into numbers and
 * run the hand's own tasks through Play. Play also calls Listen, so that what is said along the
 * way can be fetched with Said. Count, Banners and Places read back what the hand shows.
 */
#pragma once
#include "engine/scene/Scene.h"
#include "engine/sound/SoundClip.h"
#include "engine/sound/SoundSource.h"
#include "engine/text/RichText.h"
#include "game/assets/AssetBundleManager.h"
#include "game/player/BlackjackGameManager.h"
#include "game/table/controllers/BJCameraController.h"
#include "game/table/controllers/BJCardAnimationController.h"
#include "game/table/controllers/BJCollectibleController.h"
#include "game/table/controllers/BJThemeController.h"
#include "game/table/controllers/VoiceManager.h"
#include "game/table/hands/BlackjackDealer.h"
#include "game/table/variants/singledeck/SingleDeckSubView.h"
#include "tests/support/GameTest.h"

namespace Velmora {

/// "AH TS" as card numbers; "??" lies face down.
inline std::vector<int> Numbers(std::string_view cards) {
  std::vector<int> numbers;
  for (std::size_t i = 0; i < cards.size(); i += 3) {
    const auto rank = std::string_view("A23456789TJQK").find(cards[i]),
               suit = std::string_view("HSDC").find(cards[i + 1]);
    numbers.push_back(cards[i] == '?' ? FACE_DOWN : int(rank + 1 + 13 * suit));
  }
  return numbers;
}

/// The table's stage with its cards, cameras and voice, but without a swing: the test moves the hands.
class CardsTest : public GameTest {
 protected:
  void SetTable(std::string room = "Corvel") {
    BlackjackGameManager::GetInstance()->roomName = room;
    for (const char* lobby : {"ViewAnchor", "BackgroundAnchor"})
      The<Scene>().Root("Viewport")->Find(lobby)->SetActive(false);
    // A test may call this again for another room or screen. Whatever it still holds of the old
    // table, seat and dealer included, is then out of date.
    if (table) Destroy(table->Object());
    table = NewObject("Table")->Add<SingleDeckSubView>();
    table->Object()->SetLocalZ(400);
    table->playSpeed = BlackjackSubView::PlaySpeed::Casual;
    VoiceManager::GetInstance()->SetMode(VoiceManager::VoiceMode::Casual);
    Play(AssetBundleManager::GetInstance()->WaitForBundle(VoiceManager::GetInstance()->Bundle()));
    const Ref<SceneObject> stage = TemplateOf("_games/blackjackgeneric", "Prefabs/MPF/BJMPF");
    table->mpf = Copy(stage, {.parent = table->Object()});
    table->shoe = table->mpf->Find("Shoe");
    table->discardPile = table->mpf->Find("DiscardPile");
    table->handMarker = table->mpf->Find("HandMarker");
    // The controllers come after the stage and its parts are in place and before the loading
    // tasks, which belong to two of them.
    Add(table->cameraController);
    Add(table->cardAnimationController);
    Add(table->collectibleController);
    Add(table->themeController);
    // The cards are not loaded if the table could not be; isSet tells the test that both were.
    isSet =
        Play(table->themeController->CoLoadTable()) && Play(table->cardAnimationController->coLoadCards());
    table->themeController->ConfigureTable("SingleDeck");
    dealer = table->mpf->Find<BlackjackDealer>("Dealer");
    dealer->InitializeCardLists(table);
    seat = PlainHand("HandMiddle");
  }
  template <class Controller>
  void Add(Ref<Controller>& controller) {
    // The field is passed by reference and filled before Init, so the table already knows its
    // controller when that begins.
    controller = table->Object()->Add<Controller>();
    controller->Init(table);
  }
  /// One without chips in the place of a seat.
  Ref<BlackjackHand> PlainHand(std::string_view name) {
    const Ref<BlackjackHand> player = table->mpf->Find<BlackjackHand>(name);
    const Ref<BlackjackHand> hand = NewObject("Plain", table->mpf)->Add<BlackjackHand>();
    hand->Object()->SetWorldPosition(player->Object()->WorldPosition());
    // The cards' place is moved, not copied, out of the seat. A seat can therefore lend it once
    // per table; SetTable gives a fresh one.
    player->Object()->Find("Cards")->SetParent(hand->Object());
    hand->anchor = player->anchor;
    hand->betAmount = 10;
    hand->InitializeCardLists(table);
    return hand;
  }

  /// To its end, and notes what is said meanwhile.
  template <class T>
  T Play(Task<T> task) {
    const auto playing = table->StartTask(std::move(task));
    // Listens in each round of the wait, since a short clip could be over by the time the task
    // ends.
    Until([&] {
      Listen();
      return playing.IsOver();
    });
    if constexpr (!std::is_void_v<T>) return playing.Value();
  }
  void Wait(float seconds) {
    Play(After(GameSeconds(seconds), [] {}));
  }
  void Listen() {
    constexpr std::string_view VOICE = "bj_audio_voice_";
    for (const auto& source : Manager::GetManagersContainer()->AllBelow<SoundSource>()) {
      const auto at = source->clip ? source->clip->name.find(VOICE) : std::string::npos;
      // A source is noted once, however many rounds it is found in. Its reference is kept, so the
      // source itself is compared and not the name: two sources with the same clip count twice.
      if (at == std::string::npos || std::ranges::count(heardSources, source)) continue;
      heardSources.push_back(source);
      said.push_back(source->clip->name.substr(at + VOICE.size()));
    }
  }
  // Hands over what was said and starts afresh, so the next call tells of later lines only.
  std::vector<std::string> Said() { return std::exchange(said, {}); }

  void Deal(Ref<BlackjackHand> hand, std::string_view cards) {
    if (!hand->AllCards().empty()) Play(hand->coClear(false));
    // The cards are drawn without waiting for one another; the pause after them lets them arrive.
    for (const int number : Numbers(cards)) hand->DrawCard(number);
    Wait(0.7f);
  }
  void Hit(std::string_view cards) {
    for (const int number : Numbers(cards)) Play(seat->coHit(number));
  }
  void Split() {
    // The hand must count as split before its second list is used. That list takes the card at
    // index 1 while the first list still holds both; only then does the first give it out.
    seat->isSplit = true;
    table->StartTask(seat->Cards(true)->coAcquireCardOnSplit(seat->Cards(false)->cardList[1]));
    Play(seat->Cards(false)->coGiveOutCardOnSplit());
    Wait(0.4f);
  }

  static std::string Count(Ref<CardList> list) {
    // A marker that is hidden counts as no text, whatever number it still carries.
    return list->marker->IsShown() ? list->marker->Object()->Find<RichText>("CardCount/Text")->text : "";
  }
  static std::string Banners(Ref<CardList> list) {
    std::string shown;
    for (const auto& child : list->marker->Object()->Children()) {
      // A banner that is active but shrunk to nothing is not shown. Two at once would be joined
      // into one string and fail the comparison.
      if (child->IsActive() && child->LocalScale().x > 0 && child->tag == "Banner") shown += child->name;
    }
    return shown;
  }
  /// Each card's place from where the hand's cards belong, in whole units.
  static std::vector<std::pair<int, int>> Places(Ref<CardList> list) {
    std::vector<std::pair<int, int>> places;
    for (const auto& card : list->cardList) {
      const Vector3 place = card->Object()->LocalPosition();
      places.emplace_back(std::lround(place.x), std::lround(place.y));
    }
    return places;
  }

  Ref<BlackjackSubView> table;
  Ref<BlackjackDealer> dealer;
  Ref<BlackjackHand> seat;
  bool isSet = false;

 private:
  std::vector<Ref<SoundSource>> heardSources;
  std::vector<std::string> said;
};

}  // namespace Velmora
