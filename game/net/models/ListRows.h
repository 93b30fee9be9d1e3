#pragma once
// For the sources that describe models, and only for them: it is heavy.
#include "engine/value/json/ModelTable.h"

namespace Velmora {

template <class T, bool ALONE>
constexpr ModelTable::Type LISTED{sizeof(T), alignof(T),
                                  [](const Json& json, void* member) {
                                    if (!json.Is(Json::Kind::List)) Unexpected(json, "a list");
                                    if (ALONE && json.Size() > 1) return;
                                    ReadJson(json[0], *static_cast<T*>(member));
                                  },
                                  [](const void* member) {
                                    const Json item = ToJson(*static_cast<const T*>(member));
                                    return item.HasValue() ? Json::List({item}) : Json::List();
                                  }};

/// The machines' server sends what there may be or not as a list with one item or none:
///
///     table.Field("Flipped", First(flippedValue));
///
/// Without an item the member stays as it is.
template <class T>
ModelTable::Member First(T& member) {
  ModelTable::Member row(member);
  row.type = &LISTED<T, false>;
  return row;
}
/// The same for what counts only when it is alone in its list.
template <class T>
ModelTable::Member Only(T& member) {
  ModelTable::Member row(member);
  row.type = &LISTED<T, true>;
  return row;
}

}  // namespace Velmora
