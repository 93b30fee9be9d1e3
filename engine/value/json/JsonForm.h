#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/value/NamedEnum.h"
#include "engine/value/json/JsonType.h"

namespace Velmora {

/// What a JSON value that people write should look like:
///
///     const JsonForm CARD = JsonForm::Object({{"CardID", JsonForm::Of<std::string>(), JsonForm::NEEDED},
///                                             {"Order", JsonForm::Of<int>()}});
///     const Json cards = JsonForm::ListOf(CARD).Sift(json, [](const JsonError& mistake) { ... });
///
/// Sifting tells each mistake with its line and place, and answers all that is sound.
class JsonForm {
 public:
  using Hear = std::function<void(const JsonError&)>;
  /// What a mistake in a member means for its object.
  enum Care {
    SPARE,   ///< it is as if the member weren't there
    STRICT,  ///< the object isn't sound either
    NEEDED,  ///< the same, also when the member is missing
  };
  struct Member;
  using Members = std::vector<Member>;
  using NamesIn = std::function<std::vector<std::string>(const Json& item)>;

  /// Answers the value in its best form. None, or a JsonError, when nothing of it is sound.
  explicit JsonForm(std::function<Json(const Json&, const Hear&)> sift) : sift(std::move(sift)) {}
  /// What can be read as a T.
  template <class T>
  static JsonForm Of() {
    return JsonForm([](const Json& json, const Hear&) { return ToJson(As<T>(json)); });
  }
  /// A name in any letters, or a number. It is answered as the enumeration writes it.
  template <NamedEnum E>
  static JsonForm OneOf() {
    return OneOf(NamesOf(E()));
  }
  /// Keys may be in any letters, too. Others than these are told and left out; those for another kind of
  /// device, such as "Path_iOS", only left out.
  static JsonForm Object(Members members);
  /// An object with a member that says which others it has.
  static JsonForm ByKind(std::string_view key, std::vector<std::pair<std::string_view, JsonForm>> kinds);
  /// A list of which nothing is left isn't sound. Of several items that have a name in common, the first is.
  static JsonForm ListOf(JsonForm item, NamesIn names = {});
  /// The whole list, or nothing.
  static JsonForm AllOf(JsonForm item);
  /// Any names, with a value each.
  static JsonForm Dictionary(JsonForm value);

  Json Sift(const Json& json, const Hear& hear) const;

 private:
  static JsonForm OneOf(const EnumNames& names);

  std::function<Json(const Json&, const Hear&)> sift;
};

struct JsonForm::Member {
  std::string_view key;
  JsonForm form;
  Care care = SPARE;
};

}  // namespace Velmora
