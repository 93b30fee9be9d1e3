/*
 * Describes what each kind of published file may hold and sifts a file's text by it. SoundPartOf
 * parses the text, picks a form from FILES by the end of the name and returns what that form
 * keeps. The forms are put together from small ones: single values first, then members that
 * several objects share, then whole areas. They are constants built from top to bottom, so one
 * must stand above those that copy it. Some forms also look for mistakes between parts, such as a
 * repeated id, which are told but change nothing.
 */
#include <fmt/format.h>
#include <map>

#include "engine/value/DateTime.h"
#include "engine/value/Decimal.h"
#include "engine/value/Text.h"
#include "engine/value/json/JsonForm.h"
#include "game/framework/published/PublishedFile.h"
#include "game/framework/published/PublishedWords.h"
#include "game/framework/text/TextParsing.h"

namespace Velmora {
namespace {

using Form = JsonForm;
using Members = JsonForm::Members;
constexpr auto STRICT = JsonForm::STRICT, NEEDED = JsonForm::NEEDED;

// Appends and checks nothing: a name that is in both lists stands in the result twice.
Members operator+(Members some, const Members& others) {
  some.insert(some.end(), others.begin(), others.end());
  return some;
}
/// With one mistake among them none can be relied on.
Members Strictly(Members members) {
  // max only ever raises: a member whose care ranks above STRICT keeps it.
  for (auto& member : members) member.care = std::max(member.care, STRICT);
  return members;
}

// ---- Single values
const Form ANYTHING([](const Json& json, const auto&) { return json; });
const Form TEXT = Form::Of<std::string>(), TEXTS = Form::Of<std::vector<std::string>>();
const Form FLAG = Form::Of<bool>(), WHOLE = Form::Of<int>(), NUMBER = Form::Of<double>();
const Form WHOLES = Form::Of<std::vector<int>>(), NUMBERS = Form::Of<std::vector<double>>();
const Form AMOUNT = Form::Of<Decimal>();

// Makes a form out of a test on text. What isn't text, such as a bare number, is refused before
// isRight is asked; what passes is kept unchanged. isRight is a plain function pointer, so the
// lambdas given here can't capture anything, and wanted is kept as a pointer and must live as long
// as the form, as a literal does.
Form Where(bool (*isRight)(std::string_view), const char* wanted) {
  return Form([=](const Json& json, const auto&) {
    if (!json.Is(Json::Kind::Text) || !isRight(json.Text())) Unexpected(json, wanted);
    return json;
  });
}
const Form NAME = Where([](std::string_view text) { return !text.empty(); }, "a name");
/// What stands in braces is filled in by the server.
const Form DATE = Where(
    [](std::string_view text) { return text.empty() || text.starts_with("{{") || DateTime::Parse(text); },
    "a date such as 2026-01-31T20:00:00Z");
const Form PAIR =
    Where([](std::string_view text) { return NumbersIn(text).size() == 2; }, "two numbers: \"1,2\"");
const Form TRIPLE =
    Where([](std::string_view text) { return NumbersIn(text).size() == 3; }, "three numbers: \"1,2,3\"");
const Form CLOCK = Where(
    [](std::string_view text) {
      // Each place is cut out once it is found, and no brace may be left over. "{0}:{1}:{2}"
      // leaves "::" and passes; "{0}:{1}" lacks {2}; "{0}:{1}:{2} {3}" leaves a "{3}" and is
      // refused.
      std::string rest(text);
      for (const std::string_view place : {"{0}", "{1}", "{2}"}) {
        if (!Contains(rest, place)) return false;
        rest = Replace(rest, place, "");
      }
      return rest.find_first_of("{}") == rest.npos;
    },
    "the places {0}, {1} and {2}");
// At least three, so a fourth number passes here where TRIPLE would refuse it.
const Form COLOR = Where([](std::string_view text) { return NumbersIn(text).size() >= 3; },
                         "red, green and blue: \"255,128,0\"");

/// Parts that are sound by themselves may not fit together. `look` only tells that; they stay as they are.
Form Together(Form form, void (*look)(const Json&, const Form::Hear&)) {
  return Form([=](const Json& json, const auto& hear) {
    // Goes first and gets the JSON as it was written, so look also meets parts that the form takes
    // out afterwards, and its findings are told even if the form then refuses the whole.
    look(json, hear);
    return form.Sift(json, hear);
  });
}

// ---- For whom and when: QualifyingRules reads these
NAMED_ENUM(LoginState, IN, OUT);
// A condition that was dropped by itself would show the content to people it should keep out, so
// they count only together.
const Members CONDITIONS = Strictly({{"RequiredMinLevel", AMOUNT},
                                     {"RequiredMaxLevel", AMOUNT},
                                     {"RequiredMinChipBalance", AMOUNT},
                                     {"RequiredMaxChipBalance", AMOUNT},
                                     {"RequiredMinLPBalance", AMOUNT},
                                     {"RequiredMaxLPBalance", AMOUNT},
                                     {"RequiredMinLifeTimeSpend", AMOUNT},
                                     {"RequiredMaxLifeTimeSpend", AMOUNT},
                                     {"RequiredMinDaysSinceLastPurchase", AMOUNT},
                                     {"RequiredMaxDaysSinceLastPurchase", AMOUNT},
                                     {"RequiredFBLoginState", Form::OneOf<LoginState>()},
                                     {"RequiredAppleLoginState", Form::OneOf<LoginState>()},
                                     {"RequiredLoginState", Form::OneOf<LoginState>()},
                                     {"RequiredGameUnlocks", TEXTS},
                                     {"RequiredSupportCodeShowList", TEXTS},
                                     {"RequiredSupportCodeNoShowList", TEXTS},
                                     {"RequiredPlatforms", TEXTS},
                                     {"StartDate", DATE},
                                     {"EndDate", DATE},
                                     {"RemainActiveForWholeSession", FLAG},
                                     {"OnlyGoActiveFromScheduleAfterNewSession", FLAG},
                                     {"PromosRequirement", Form::Dictionary(TEXT)},
                                     {"IgnoreIfInPromo", Form::Dictionary(TEXT)}});

// ---- What menus, popups and take-overs are made of: the classes of Decorator.h read these
const Form LOADER([](const Json& json, const auto& hear) -> Json {
  // Other programs that read these files have longer names for it.
  if (ToLower(json.Text()).ends_with("webrequest")) return NameOf(AssetLoaderType::WebRequest);
  return Form::OneOf<AssetLoaderType>().Sift(json, hear);
});
const Form FILE([](const Json& json, const auto& hear) {
  static const Form PARTS =
      Form::Object({{"Type", LOADER, STRICT}, {"Bundle", NAME}, {"Path", NAME}, {"Path_Android", NAME}});
  Json file = PARTS.Sift(json, hear);
  // An object that was empty from the start, or of which PARTS kept nothing, names nothing to
  // load. It is refused as a whole, so that it can't pass for a file where one is NEEDED.
  if (file.Is(Json::Kind::Object) && file.Size() == 0) Unexpected(json, "a file's Path");
  return file;
});

const Members OF_ALL_PARTS = {{"Type", TEXT},           {"Label", TEXT},
                              {"Traits", TEXTS},        {"Anchor", Form::OneOf<DecoratorAnchor>()},
                              {"AnchorOffset", TRIPLE}, {"Scale", TRIPLE},
                              {"Rotation", TRIPLE},     {"SortingLayerName", TEXT},
                              {"OrderInLayer", WHOLE}};
const Members WITH_FILE = {{"AssetLoad", FILE, NEEDED}};
const Members WITH_PATH = {{"Path", TEXT}, {"Path_Android", TEXT}};
const Members CLICK =
    WITH_PATH + Members{{"Action", Form::OneOf<DataDrivenClickType>(), STRICT}, {"Data", TEXT}};

using Kinds = std::vector<std::pair<std::string_view, Form>>;
Form Part(const Members& itsOwn = {}) { return Form::Object(OF_ALL_PARTS + itsOwn); }

/// These fit anywhere.
const Kinds& Parts() {
  // A button has parts of its own, which may be buttons again. Parts() is therefore called only
  // when a button is sifted: calling it while PARTS is being built would enter the initialisation
  // of the same static again, which is undefined behaviour.
  static const Form BUTTONS_PARTS([](const Json& json, const auto& hear) {
    return Form::AllOf(Form::ByKind("Type", Parts())).Sift(json, hear);
  });
  static const Kinds PARTS = {
      {"Sprite", Part(WITH_FILE)},
      {"GameObject", Part(WITH_FILE)},
      {"Timer", Part(WITH_FILE + Members{{"Deadline", DATE}, {"TimerFormatString", CLOCK}})},
      {"Video", Part(WITH_FILE + Members{{"AndroidVideoFile", FILE, NEEDED}, {"iOSVideoFile", ANYTHING}})},
      {"Button", Part({{"ButtonText", TEXT},
                       {"ButtonSize", PAIR},
                       {"ColliderSize", PAIR},
                       {"OnClickAction", Part(CLICK), STRICT},
                       {"Decorators", BUTTONS_PARTS, STRICT}})},
      {"OnClick", Part(CLICK)},
      {"ViewAttribution", Part(WITH_PATH)},
      {"AdjustViewAttribution", Part(WITH_PATH)},
      {"WalletCardClick", Part()},
  };
  return PARTS;
}
/// A popup that lacks one would be a riddle.
const Form ALL_PARTS = Form::AllOf(Form::ByKind("Type", Parts()));

// ---- Menus: MenuData reads them
Kinds CardParts() {
  // What only cards have, in front of what fits anywhere. A button on a card still takes its
  // Decorators from Parts() alone, so a kind added here isn't known inside a button.
  Kinds kinds = {{"Text", Part({{"Text", TEXT},
                                {"FontColor", TEXT},
                                {"TextJustify", Form::OneOf<TextAnchor>()},
                                {"Font", Form::OneOf<UIFont>()}})},
                 {"Snipe", Part({{"SnipeType", Form::OneOf<SnipeDecoratorType>()}, {"Text", TEXT}})},
                 {"GameCard", Part()},
                 {"RoomCard", Part()},
                 {"StripCard", Part()},
                 {"RewardPreview", Part()}};
  kinds.insert(kinds.end(), Parts().begin(), Parts().end());
  return kinds;
}
const Form CARD_PARTS([](const Json& json, const auto& hear) {
  static const Form SOUND_ONES = Form::ListOf(Form::ByKind("Type", CardParts()));
  const auto clicks = [](const Json& parts) {
    // Counts the card's own OnClick parts, not the OnClickAction of a Button among them.
    return std::ranges::count(parts.Items(), "OnClick", [](const Json& part) { return part["Type"].Text(); });
  };
  // Sifting may leave out parts, so the clicks are counted before and after. A list of an OnClick
  // and a Sprite that loses the OnClick counts 0 against 1 and comes to nothing; one that loses
  // the Sprite counts 1 against 1 and keeps the rest.
  Json parts = SOUND_ONES.Sift(json, hear);
  // Without its click a card would look ready and ignore all taps.
  return clicks(parts) == clicks(json) ? parts : Json();
});
const Form CARD = Form::Object({{"CardID", NAME, NEEDED},
                                {"CardPrefabType", Form::OneOf<MenuCardTemplateType>()},
                                {"Requirements", Form::Object(CONDITIONS), STRICT},
                                {"Decorators", CARD_PARTS, STRICT},
                                {"Data",
                                 Form::Object({{"GameId", Form::OneOf<CardGame>(), STRICT},
                                               {"RoomId", NAME, STRICT},
                                               {"RoomPosition", WHOLE, STRICT},
                                               {"UnlockLevel", WHOLE, STRICT},
                                               {"Override", ANYTHING},
                                               {"DownloadBacker", TEXT},
                                               {"category", TEXT},
                                               {"pricerange", TEXT}}),
                                 STRICT}});
/// The rewards' pages have cards of their own: "Reward", "Reward_End".
void TellUnknownCards(const Json& menu, const Form::Hear& hear) {
  // Collected from the unsifted menu, so a card that CARD later refuses still counts as there, and
  // its mistake isn't told a second time as a missing card.
  std::vector<std::string> cards;
  for (const Json& card : menu.AnyCase("CardDefinitions").Items())
    cards.emplace_back(card.AnyCase("CardID").Text());
  for (const Json& name : menu.AnyCase("MenuOrder").Items()) {
    // With the cards "Slots" and "Poker", the name "Slot" is told and "Reward_End" is not; neither
    // is taken out of the order here.
    if (std::ranges::find(cards, name.Text()) == cards.end() && !name.Text().starts_with("Reward"))
      hear(JsonError(name.Line(),
                     fmt::format("there is no card \"{}\"{}", name.Text(), DidYouMean(name.Text(), cards)),
                     "MenuOrder"));
  }
}
/// Of the cards with one id the first comes. Another only comes in its stead, as an override or when its time
/// is over.
void TellRepeatedCards(const Json& menu, const Form::Hear& hear) {
  const auto rules = [](const Json& card) -> const Json& { return card.AnyCase("Requirements"); };
  const std::span<const Json> cards = menu.AnyCase("CardDefinitions").Items();
  for (auto card = cards.begin(); card != cards.end(); ++card) {
    const Json& id = card->AnyCase("CardID");
    // A card whose Data has an Override may repeat an earlier id.
    if (!card->AnyCase("Data").AnyCase("Override").Is(Json::Kind::None)) continue;
    // Only the cards before this one are searched, so the first of two is never told and the
    // message can point back to it.
    const auto first = std::find_if(cards.begin(), card, [&](const Json& other) {
      const bool hasItsTime = !rules(other).AnyCase("EndDate").Text().empty() ||
                              rules(other).AnyCase("OnlyGoActiveFromScheduleAfterNewSession").HasValue();
      // An earlier card without a time of its own always gets in the way. One with an EndDate does
      // so only when both have the same Requirements, since then the later card ends with it and
      // never gets its turn. So "A" with an EndDate followed by "A" without one is not told, but
      // "A" twice with the same EndDate and nothing else is.
      return other.AnyCase("CardID").Text() == id.Text() &&
             (!hasItsTime || rules(other).Write() == rules(*card).Write());
    });
    if (first != card)
      hear(JsonError(id.Line(), fmt::format("the card on line {} has the CardID \"{}\", too",
                                            first->AnyCase("CardID").Line(), id.Text())));
  }
}
// The outer Together looks first: repeated cards are told before unknown ones, and both before the
// form's own mistakes.
const Form MENU = Together(Together(Form::Object({{"MenuID", TEXT},
                                                  {"MenuOrder", Form::ListOf(NAME), NEEDED},
                                                  {"CardDefinitions", Form::ListOf(CARD), NEEDED}}),
                                    TellUnknownCards),
                           TellRepeatedCards);

// ---- How often something is shown: ViewSettings reads it
/// A list that isn't empty. Without a place or a setting a popup would never show, and stand in the way of
/// others.
Form Some(Form list) {
  // Looks at the list as it was written; whatever isn't an empty list goes on to the form inside.
  return Form([=](const Json& json, const auto& hear) {
    if (json.Is(Json::Kind::List) && json.Size() == 0) Unexpected(json, "at least one");
    return list.Sift(json, hear);
  });
}
const Members AD = {{"AdPlacementId_android", TEXT}, {"OptOutStillCausesTrigger", ANYTHING}};
const Form LOCATIONS = Form::Object(Strictly({{"ConfigId", TEXT},
                                              {"Locations", Some(Form::AllOf(NAME)), NEEDED},
                                              {"VisitsNeeded", WHOLE},
                                              {"MinsSinceLastTrigger", WHOLE},
                                              {"VisitProbability", NUMBER},
                                              {"VisitsNeededChangePattern", WHOLES},
                                              {"MinsSinceLastTriggerChangePattern", WHOLES},
                                              {"VisitProbabilityChangePattern", NUMBERS},
                                              {"CrossSessionTimer", FLAG},
                                              {"MaxSessionTriggerCount", WHOLE}}));

/// Each location belongs to one of a view's settings, and so does each id.
std::vector<std::string> LocationsIn(const Json& settings) {
  std::vector<std::string> names = As<std::vector<std::string>>(settings["Locations"]);
  for (const char* id : {"ConfigId", "SettingsId"}) {
    // The key goes in front, so that an id can't be mistaken for a location or for the other sort
    // of id: the ConfigId "Lobby" becomes "ConfigId Lobby" and doesn't clash with the location
    // "Lobby".
    if (!settings[id].Text().empty()) names.push_back(id + (" " + std::string(settings[id].Text())));
  }
  // ListOf gets this function both for whole settings and for the entries of their
  // LocationConfigs. For settings it goes one level down and gathers the names of all their
  // configs; LOCATIONS has no member LocationConfigs, so it ends there.
  for (const Json& locations : settings["LocationConfigs"].Items()) {
    for (std::string& name : LocationsIn(locations)) names.push_back(std::move(name));
  }
  return names;
}

// The form of Data differs between popups and the two sorts of ads. care is that of Data alone,
// and Strictly doesn't let it fall below STRICT.
Form Views(const Form& data, JsonForm::Care care = STRICT) {
  return Form::ListOf(Form::Object(Strictly({{"SettingsId", TEXT},
                                             {"Data", data, care},
                                             {"LocationConfigs", Some(Form::ListOf(LOCATIONS, LocationsIn))},
                                             {"ViewsPerSession", WHOLE},
                                             {"ViewsPerInterval", WHOLE},
                                             {"IntervalInHours", NUMBER},
                                             {"IntervalChangePattern", NUMBERS},
                                             {"TriggersNeeded", WHOLE},
                                             {"MinutesSinceRelatedView", WHOLE},
                                             {"TriggersNeededChangePattern", WHOLES},
                                             {"MinutesSinceRelatedViewChangePattern", WHOLES},
                                             {"ResetAllConfigsOnAnyRelatedSeen", FLAG},
                                             {"DontResetAllConfigsOnSuccessfulTrigger", FLAG}})),
                      LocationsIn);
}

// ---- Popups, ads and take-overs: the managers' areas
const Form POPUPS = Form::ListOf(Form::Object({{"Id", TEXT},
                                               {"Conditions", Form::Object(CONDITIONS), STRICT},
                                               {"PopupTags", TEXTS},
                                               {"CustomData", TEXTS, STRICT},
                                               {"ViewSettings", Some(Views(ANYTHING)), STRICT},
                                               {"BuildDefinition",
                                                Form::Object({{"TitleText", TEXT},
                                                              {"Decorators", ALL_PARTS, STRICT},
                                                              {"ST3ForView", TEXT},
                                                              {"ST3ForClose", TEXT},
                                                              {"FrameSize", PAIR},
                                                              {"UseDialogFrame", FLAG},
                                                              {"UseDefaultCloseButton", FLAG}}),
                                                NEEDED}}));
/// By these the game remembers who has seen what, and a popup would be taken for another. Those of a segment
/// stand in for each other, and so may share their settings.
void TellRepeatedIds(const Json& area, const Form::Hear& hear) {
  // The line is for the message; the address of the segment tells one segment from another, and
  // nullptr means that none is taken into account.
  struct Owner {
    std::uint32_t line;
    const Json* segment;
  };
  // The key serves for the lookup and as a piece of the message: Id "Sale" and SettingsId "Sale"
  // are two entries and don't clash.
  std::map<std::string, Owner> owners;
  const auto take = [&](const char* key, const Json& id, const Json* segment) {
    if (id.Text().empty()) return;
    // emplace leaves an existing owner alone, so each repetition is told with the line of the
    // first.
    const auto [first, isNew] =
        owners.emplace(fmt::format("{} \"{}\"", key, id.Text()), Owner{id.Line(), segment});
    // Told unless both stand in the same segment. The settings "s1" twice in one segment pass;
    // "s1" in two segments, or in one and in the plain Experiences, is told.
    if (!isNew && (!segment || first->second.segment != segment))
      hear(JsonError(id.Line(),
                     fmt::format("the popup on line {} has the {}, too", first->second.line, first->first)));
  };
  const auto look = [&](const Json& popups, const Json* segment) {
    for (const Json& popup : popups.AnyCase("Experiences").Items()) {
      // Without the segment, so a repeated Id is told even within one; only settings may be
      // shared.
      take("Id", popup.AnyCase("Id"), nullptr);
      for (const Json& settings : popup.AnyCase("ViewSettings").Items())
        take("SettingsId", settings.AnyCase("SettingsId"), segment);
    }
  };
  look(area, nullptr);
  for (const Json& segment : area.AnyCase("SegmentedExperiences").Items()) look(segment, &segment);
}
const Form POPUP_AREA = Together(
    Form::Object({{"Experiences", POPUPS},
                  {"SegmentedExperiences",
                   Form::ListOf(Form::Object({{"SegmentId", TEXT}, {"Experiences", POPUPS, NEEDED}}))}}),
    TellRepeatedIds);

Form Ads(const Form& views) {
  return Form::ListOf(Form::Object({{"Id", TEXT},
                                    {"Conditions", Form::Object(CONDITIONS), STRICT},
                                    {"ViewSettings", Some(views), STRICT}}));
}
/// A slip of the pen must let nobody watch a video for nothing.
const Members VIDEO = AD + Members{{"Faucet", Form::OneOf<RewardFaucet>(), NEEDED}};
// Rewarded videos have their Data NEEDED on top of the Faucet in it: without any Data the missing
// Faucet would go unseen.
const Form AD_AREA =
    Form::Object({{"Experiences", Form::Object({{"RewardedVideo", Ads(Views(Form::Object(VIDEO), NEEDED))},
                                                {"Interstitial", Ads(Views(Form::Object(AD)))}})}});

// The conditions stand beside the other members here, not in an object of their own as with popups
// and ads. They bring their strict care along, while the others keep what is written for each.
const Form TAKE_OVER_AREA = Form::Object(
    {{"RoomTakeOver", Form::ListOf(Form::Object(CONDITIONS + Members{{"TakeOverId", TEXT},
                                                                     {"RoomId", NAME, NEEDED},
                                                                     {"Bundle", NAME, NEEDED},
                                                                     {"FeltColor", COLOR, NEEDED},
                                                                     {"TableFontColor", COLOR, NEEDED},
                                                                     {"SideBetFontColor", COLOR},
                                                                     {"Decorators", ALL_PARTS, STRICT}}))}});

const Form DEBUG_AREA = Form::Object(
    {{"FireHoseDeliveryEnabled", FLAG},
     {"KinesisStreamDeliveryEnabled", FLAG},
     {"TolvaEnable", FLAG},
     {"DebugClients", Form::ListOf(Form::Object({{"SupportCode", TEXT, NEEDED}, {"DebugFilters", TEXTS}}))}});

// ---- What else there is
const Members PLACE = {{"Route", TEXT, STRICT}, {"Crc", TEXT}, {"Size", TEXT}, {"Type", TEXT}};
const Form DOWNLOADED = Form::Object(PLACE + Members{{"File", NAME, NEEDED}});
// Of the three kinds of bundles only "resource" may do without a File.
const Form MANIFEST = Form::Object(
    {{"RootUrl", TEXT},
     {"Meta", Form::Object({{"_Date", TEXT}, {"_Hash", TEXT}})},
     {"Configs", Form::Dictionary(DOWNLOADED)},
     {"Bundles",
      Form::Dictionary(Form::ByKind("Type", {{"resource", Form::Object(PLACE + Members{{"File", TEXT}})},
                                             {"included", DOWNLOADED},
                                             {"exported", DOWNLOADED}}))}});

// An entry needs both: a level without an index, or an index without a level, says nothing.
const Form DEFAULT_BETS =
    Form::ListOf(Form::Object({{"MinLevel", WHOLE, NEEDED}, {"LineBetIndex", WHOLE, NEEDED}}));
const Form INVENTORY = Form::ListOf(Form::Object({{"Id", NAME, NEEDED},
                                                  {"GameName", NAME, NEEDED},
                                                  {"RoomName", NAME, NEEDED},
                                                  {"DisplayOrder", WHOLE},
                                                  {"BundleName", NAME, NEEDED},
                                                  {"Title", TEXT},
                                                  {"Description", TEXT},
                                                  {"ItemType", TEXT},
                                                  {"MaxQuantity", WHOLE},
                                                  {"Rarity", TEXT},
                                                  {"Weight", AMOUNT}}));

/// By the ends of their names.
const std::pair<std::string_view, Form> FILES[] = {
    {"MenuConfig", MENU},
    {"EventBlockersConfig", POPUP_AREA},
    {"VideoAdConfig", AD_AREA},
    {"RoomTakeOverConfig", TAKE_OVER_AREA},
    {"DebugConfig", DEBUG_AREA},
    {"AssetManifest-Android", MANIFEST},
    {"HelpTipsConfig", Form::Dictionary(Form::ListOf(NAME))},
    {"DefaultBetsByLevelConfig", DEFAULT_BETS},
    {"Inventory_Client_config", INVENTORY},
};

}  // namespace

// No JsonError gets out of here. Mistakes that a form can put up with reach hear from within Sift,
// and the sound rest is returned; one that it can't put up with arrives as an exception and leaves
// an empty Json.
Json SoundPartOf(std::string_view name, std::string_view text,
                 const std::function<void(const std::string&)>& tell) {
  const auto hear = [&](const JsonError& mistake) {
    tell(fmt::format("{}, line {}: {}{}{}", name, mistake.Line(), mistake.Place(),
                     mistake.Place().empty() ? "" : ": ", mistake.Message()));
  };
  try {
    const Json json = Json::Parse(text);
    // Tried in order, and the first fitting end wins. The end is enough, so "Spring_MenuConfig"
    // gets MENU as well; upper and lower case matter.
    for (const auto& [end, form] : FILES) {
      if (name.ends_with(end)) return form.Sift(json, hear);
    }
    // No form knows the name, so the text only had to be readable as JSON.
    return json;
  } catch (const JsonError& mistake) {
    // Either the text couldn't be parsed or the form refused the whole; it is told in the same
    // words as the others.
    hear(mistake);
    return {};
  }
}

}  // namespace Velmora
