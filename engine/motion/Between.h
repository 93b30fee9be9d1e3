#pragma once
#include "engine/scene/FieldType.h"

namespace Velmora {

/// A value that is drawn anew each time, from one to another. In templates one value, or `{"low": 1, "high":
/// 2}`, or `[1, 2]`.
template <class T>
struct Between {
  T low{}, high{};

  Between() = default;
  Between(T always) : low(always), high(always) {}
  Between(T low, T high) : low(low), high(high) {}
};

template <class T>
struct FieldType<Between<T>> : PlainField<Between<T>> {
  static void Read(Between<T>& field, const Json& json, FieldContext&) {
    if (json.Is(Json::Kind::Object)) {
      field = {As<T>(json["low"]), As<T>(json["high"])};
    } else if (json.Is(Json::Kind::List) && json.Size() == 2) {
      field = {As<T>(json[0]), As<T>(json[1])};
    } else {
      field = As<T>(json);
    }
  }
};

}  // namespace Velmora
