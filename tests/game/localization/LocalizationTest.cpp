/*
 * Checks how texts are found by key, replaced by sheets and written into labels. Sheets, whether
 * given directly or fetched through the scripted http, feed one language table that Localized
 * reads. Components on scene objects carry those texts to a RichText, once or again on each
 * language change, or ask listeners to fill in a number. Because missing keys and broken sheets
 * are only logged, the tests compare the log as well as the texts.
 */
#include <gmock/gmock.h>

#include "engine/text/RichText.h"
#include "game/assets/RemoteLoadManager.h"
#include "game/events/EventManager.h"
#include "game/localization/DynamicTranslate.h"
#include "game/localization/Language.h"
#include "game/localization/LocalizationLoadController.h"
#include "tests/support/TestWorld.h"

namespace Velmora {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

struct LocalizationTest : TestWorld {
  // Made anew for each test, with no translating component on it yet.
  Ref<RichText> text = NewObject("Title")->Add<RichText>();
};

TEST_F(LocalizationTest, AMissingTextIsEmptyAndLoggedOnce) {
  EXPECT_EQ(Localized("ALERT_GENERIC_OK"), "OK");
  EXPECT_THAT(Localized("ALERT_CONNECTIONERROR_MESSAGE"), HasSubstr(".\n\nCheck"));
  EXPECT_THAT(log, IsEmpty());
  EXPECT_EQ(Localized("NOWHERE"), "");
  // A second request, now with an argument, must not add to the log: one line per missing key is
  // enough.
  EXPECT_EQ(Localized("NOWHERE", 3), "");
  EXPECT_THAT(log, ElementsAre(HasSubstr("NOWHERE")));
}

TEST_F(LocalizationTest, ASheetReplacesAndAddsTexts) {
  Language& language = The<Language>();
  // The sheet gathers the odd cases: outer blanks are trimmed, escapes are undone twice (&amp;amp;
  // becomes &amp; and then &), and a backslash with n becomes a line break. Nested groups are
  // read, the later of two equal names wins, and entries without a name or with another tag are
  // passed over.
  EXPECT_TRUE(language.AddSheet("test", R"(<?xml version="1.0"?>
    <!DOCTYPE sheet [<!ENTITY secret SYSTEM "file:///etc/hostname">]>
    <sheet><entry name="ALERT_GENERIC_OK">
        Fine &amp;amp; good\nor &amp;lt;b&gt; </entry><entry name="NEW">{0} of {1}</entry>
      <group><entry name="TWICE">first</entry><entry name="TWICE">second</entry></group>
      <entry name="EMPTY"/><entry>nameless</entry><other name="NEW">ignored</other>
      <entry name="OUTSIDE">&secret;</entry>
    </sheet>)"));
  // OUTSIDE must keep its reference as plain text, which shows that the external file isn't read
  // in.
  const std::pair<std::string, std::string> texts[] = {{"ALERT_GENERIC_OK", "Fine & good\nor <b>"},
                                                       {"TWICE", "second"},
                                                       {"EMPTY", ""},
                                                       {"OUTSIDE", "&secret;"}};
  for (const auto& [key, expected] : texts) EXPECT_EQ(Localized(key), expected);
  EXPECT_EQ(Localized("NEW", 3, "many"), "3 of many");
  EXPECT_THAT(log, IsEmpty());
}

TEST_F(LocalizationTest, TheContentNetworksTextsComeOnTopAndABrokenSheetChangesNothing) {
  AssetManifest manifest;
  manifest.rootUrl = "https://cdn.example/";
  manifest.configs["EN_Dynamic_Sheet"] = {.file = "EN_Dynamic_Sheet.xml"};
  RemoteLoadManager::GetInstance()->UpdateAssetManifestFromCdn(manifest);
  const auto controller = MakeOwned<LocalizationLoadController>();
  // The first sheet is cut short by an unclosed tag. Its entry is complete, yet none of it may be
  // taken over, so the text stays OK as it does after the 404.
  const struct {
    std::optional<HttpAnswer> sheet;
    const char* text;
  } cases[] = {{ScriptedHttp::Success(R"(<t><entry name="ALERT_GENERIC_OK">Broken</entry><t>)"), "OK"},
               {ScriptedHttp::Status(404), "OK"},
               {ScriptedHttp::Success(R"(<t><entry name="ALERT_GENERIC_OK">Sure</entry></t>)"), "Sure"}};
  for (const auto& [sheet, expected] : cases) {
    http.answer = [&](const HttpRequest&) { return sheet; };
    const auto fetch = controller->StartTask(controller->FetchData());
    Frames(5);
    EXPECT_FALSE(fetch.IsRunning());
    EXPECT_EQ(fetch.Value(), std::string(expected) == "Sure");
    EXPECT_EQ(Localized("ALERT_GENERIC_OK"), expected);
  }
  // One line each for the broken sheet and the 404; the good sheet logs nothing.
  EXPECT_THAT(log, ElementsAre(HasSubstr("EN_Dynamic_Sheet"), HasSubstr("EN_Dynamic_Sheet")));
  EXPECT_THAT(controller->getDataForString(), testing::Optional(HasSubstr("Sure")));
}

TEST_F(LocalizationTest, ATextFollowsTheLanguageWithItsParameters) {
  The<Language>().Set("WIN", "Win {0} {1}! {2}");
  const auto translate = DynamicTranslate::Add(text->Object(), "WIN", {{"{0}", "5"}, {"{1}", "chips"}});
  // {2} has no parameter and stays visible as it is.
  EXPECT_EQ(text->text, "Win 5 chips! {2}");
  The<Language>().Set("WIN", "{0} {1} gewonnen!");
  EventManager::OnLanguageChange();
  EXPECT_EQ(text->text, "5 chips gewonnen!");
  translate->LocalizationParams = {{"{0}", "7"}, {"{1}", "Sterne"}};
  translate->Relocalize();
  EXPECT_EQ(text->text, "7 Sterne gewonnen!");
  // A second Add on the same object reuses its component and gives it the new key, so two
  // translators don't compete for one text.
  EXPECT_EQ(DynamicTranslate::Add(text->Object(), "ALERT_GENERIC_OK"), translate);
  EXPECT_EQ(text->text, "OK");

  // No object means no component and no log line either; the single entry checked below belongs to
  // Bare.
  EXPECT_FALSE(DynamicTranslate::Add({}, "WIN"));
  DynamicTranslate::Add(NewObject("Bare"), "WIN");
  EXPECT_THAT(log, ElementsAre(HasSubstr("non-TextMesh gameObject[Bare]")));
}

TEST_F(LocalizationTest, ATemplateNamesItsKeyAndNoKeyLeavesTheTextAsDesigned) {
  for (const auto& [key, expected] : {std::pair("ALERT_GENERIC_OK", "OK"), std::pair("", "As designed")}) {
    const Ref<SceneObject> label = NewObject("Label");
    // Kept inactive while it is put together, since the component translates on waking and would
    // otherwise do so before its key is set.
    label->SetActive(false);
    label->Add<RichText>()->text = "As designed";
    label->Add<OneTimeTranslate>()->localizationKey = key;
    label->SetActive(true);
    EXPECT_EQ(label->Get<RichText>()->text, expected);
  }
  NewObject("Bare")->Add<OneTimeTranslate>();
  EXPECT_THAT(log, ElementsAre(HasSubstr("gameObject[Bare] with no TextMesh")));
}

TEST_F(LocalizationTest, OthersWriteTheirNumbersIntoTextsThatAskForThem) {
  struct Promotion : Owner {};
  Promotion& promotion = world.The<Promotion>();
  int jackpot = 1000;
  EventManager::SetJackpotValue.Subscribe(
      promotion, [&](Ref<RichText> asked) { asked->text = std::to_string(jackpot); });
  EventManager::SetIAPValuePercentage.Subscribe(promotion, [](Ref<RichText> asked) { asked->text = "40%"; });
  const auto dynamic = text->Object()->Add<LocalizeDynamicText>();
  dynamic->type = LocalizeDynamicText::dynamicTypes::highestJackpotValue;
  const Ref<RichText> bonus = NewObject("Bonus")->Add<RichText>();
  // Left at its default type, which asks for the percentage and not for the jackpot.
  bonus->Object()->Add<LocalizeDynamicText>();
  Frames();
  EXPECT_EQ(text->text, "1000");
  EXPECT_EQ(bonus->text, "40%");
  jackpot = 2000;
  // Changing the number alone tells nobody; this event makes the label ask again.
  EventManager::OnJackpotValueUpdated();
  EXPECT_EQ(text->text, "2000");
}

TEST_F(LocalizationTest, ALineIsShrunkOnlyAsFarAsItMayBe) {
  const float width = text->SizeOf("A long line of text").x;
  // Half the width would need a scale of 0.5, below the limit of 0.6, so the call refuses and
  // leaves the scale at 1.
  EXPECT_FALSE(Localizer::ResizeMesh(text, "A long line of text", width / 2, 0.6f));
  EXPECT_EQ(text->Object()->LocalScale().x, 1);
  EXPECT_TRUE(Localizer::ResizeMesh(text, "A long line of text", width * 0.73f, 0.6f));
  // A scale of 0.73 would just fit, but the result is 0.7: the size goes down in steps and ends
  // below the exact value.
  EXPECT_NEAR(text->Object()->LocalScale().x, 0.7f, 1e-4f);
  EXPECT_TRUE(Localizer::ResizeMesh(text, "A", width, 0.6f));
  // The short text would fit at full size, yet an earlier shrinking isn't taken back.
  EXPECT_NEAR(text->Object()->LocalScale().x, 0.7f, 1e-4f);
}

}  // namespace
}  // namespace Velmora
