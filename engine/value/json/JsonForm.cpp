/*
 * Checks JSON that people wrote against forms built from closures, and assembles a cleaned copy of
 * what is sound. Sift runs a form's closure and turns a thrown JsonError into a call of hear and
 * the answer None, which stands for unsound throughout. Containers sift each child through
 * SiftBelow, so that a mistake gains one step of its place per level, and then decide whether an
 * unsound child costs only itself or the whole container.
 */
#include "engine/value/json/JsonForm.h"

#include <algorithm>
#include <set>

#include "engine/value/Text.h"

namespace Velmora {
namespace {

bool IsSound(const Json& sifted) { return !sifted.Is(Json::Kind::None); }

Json SiftBelow(const JsonForm& form, const Json& json, const JsonForm::Hear& hear, std::string_view step) {
  return form.Sift(json, [&](const JsonError& mistake) { hear(mistake.Below(step)); });
}

/// People know an item by the name that they write first: "CardDefinitions[FreeBet]".
std::string StepTo(const Json& item, std::size_t index) {
  // The size is checked first because begin() of an empty object has nothing to read. A first
  // member that isn't a text gives the index, counted from 0.
  const bool hasMembers = item.Is(Json::Kind::Object) && item.Size() > 0;
  const std::string_view name = hasMembers ? (*item.Members().begin()).value.TextOnly() : "";
  return "[" + (name.empty() ? std::to_string(index) : std::string(name)) + "]";
}

/// "Path_iOS" is what "Path" is on another kind of device.
bool IsMeantBy(std::string_view member, std::string_view key) {
  // The search starts at 1 so that a leading underscore doesn't cut the name to nothing: "_id"
  // stays whole, "Path_iOS" becomes "Path".
  const auto withoutDevice = [](std::string_view name) { return name.substr(0, name.find('_', 1)); };
  return EqualIgnoringCase(withoutDevice(member), withoutDevice(key));
}

}  // namespace

Json JsonForm::Sift(const Json& json, const Hear& hear) const {
  try {
    return sift(json, hear);
  } catch (const JsonError& mistake) {
    hear(mistake);
    return {};
  }
}

JsonForm JsonForm::OneOf(const EnumNames& names) {
  // The closure keeps only a reference, so the names must outlive the form.
  return JsonForm([&names](const Json& json, const Hear&) -> Json {
    const std::optional<int> value = names.Number(json.Text());
    if (value && names.Has(*value)) return names.Text(*value);
    std::vector<std::string> known;
    for (const EnumNames::Value& each : names.Values()) known.push_back(each.name);
    Unexpected(json, "one of " + Join(known, ", "));
  });
}

JsonForm JsonForm::Object(Members members) {
  return JsonForm([members = std::move(members)](const Json& json, const Hear& hear) {
    if (!json.Is(Json::Kind::Object)) Unexpected(json, "an object");
    Json sound = Json::Object();
    bool isSound = true;
    for (const auto& [key, form, care] : members) {
      const Json& value = json.AnyCase(key);
      if (!value.HasValue()) {
        if (care != NEEDED) continue;
        // A missing value has no line of its own, so the object's is told. The loop goes on, to
        // tell the other mistakes in the same pass.
        hear(JsonError(json.Line(), "is missing", std::string(key)));
        isSound = false;
      } else if (Json sifted = SiftBelow(form, value, hear, key); IsSound(sifted)) {
        // Stored under the form's spelling: "cardid" comes out as "CardID".
        sound.Set(key, std::move(sifted));
      } else {
        isSound &= care == SPARE;
      }
    }
    for (const auto [key, value] : json.Members()) {
      const auto isThis = [key = key](const Member& member) { return IsMeantBy(member.key, key); };
      if (std::ranges::none_of(members, isThis))
        hear(JsonError(value.Line(), "is unknown", std::string(key)));
    }
    return isSound ? sound : Json();
  });
}

JsonForm JsonForm::ByKind(std::string_view key, std::vector<std::pair<std::string_view, JsonForm>> kinds) {
  return JsonForm([key, kinds = std::move(kinds)](const Json& json, const Hear& hear) {
    const Json& kind = json.AnyCase(key);
    std::vector<std::string> known;
    for (const auto& [name, form] : kinds) {
      known.emplace_back(name);
      if (!EqualIgnoringCase(name, kind.Text())) continue;
      // The form gets the whole object, the kind's member included, so an Object form has to list
      // that key or it is told as unknown.
      Json sifted = form.Sift(json, hear);
      if (IsSound(sifted)) sifted.Set(key, name);
      return sifted;
    }
    if (!kind.HasValue()) throw JsonError(json.Line(), "is missing", std::string(key));
    Unexpected(kind, "one of " + Join(known, ", "));
  });
}

JsonForm JsonForm::ListOf(JsonForm item, NamesIn names) {
  return JsonForm([item = std::move(item), names = std::move(names)](const Json& json, const Hear& hear) {
    if (!json.Is(Json::Kind::List)) Unexpected(json, "a list");
    Json sound = Json::List();
    std::set<std::string> taken;
    for (std::size_t i = 0; i < json.Size(); ++i) {
      const std::string step = StepTo(json[i], i);
      Json sifted = SiftBelow(item, json[i], hear, step);
      if (!IsSound(sifted)) continue;
      const std::vector<std::string> own = names ? names(sifted) : std::vector<std::string>();
      const auto twice = std::ranges::find_if(own, [&](const auto& name) { return taken.contains(name); });
      if (twice != own.end()) {
        hear(JsonError(json[i].Line(), "an earlier one has \"" + *twice + "\", too", step));
        // The names of a dropped item aren't taken. With items named {x}, {x, y} and {y}, the
        // second goes and the third stays.
        continue;
      }
      taken.insert(own.begin(), own.end());
      sound.Add(std::move(sifted));
    }
    // An empty list is sound; one that lost all its items isn't.
    return sound.Size() == 0 && json.Size() > 0 ? Json() : sound;
  });
}

JsonForm JsonForm::AllOf(JsonForm item) {
  return JsonForm([list = ListOf(std::move(item))](const Json& json, const Hear& hear) {
    Json sound = list.Sift(json, hear);
    // One bad item of three leaves 2 against 3, and so None. What isn't a list is None already.
    return sound.Size() == json.Size() ? sound : Json();
  });
}

JsonForm JsonForm::Dictionary(JsonForm value) {
  return JsonForm([value = std::move(value)](const Json& json, const Hear& hear) {
    if (!json.Is(Json::Kind::Object)) Unexpected(json, "an object");
    Json sound = Json::Object();
    for (const auto [key, each] : json.Members()) {
      // Unlike a list, a dictionary that loses all its values stays sound, as an empty object.
      if (Json sifted = SiftBelow(value, each, hear, key); IsSound(sifted)) sound.Set(key, std::move(sifted));
    }
    return sound;
  });
}

}  // namespace Velmora
