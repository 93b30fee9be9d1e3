/*
 * Looks up the target of an animation track once, by its names, and keeps what is needed to write
 * it each frame. A value without a dot is one of the object's own, from a table of rows. One with
 * a dot names a component's class, its field and perhaps a part, and is mostly reached by address,
 * as the component plus the field's offset. The life of the object or component is kept with it,
 * and `Write` does nothing once that is over, so the bare addresses aren't used any more.
 */
#include "engine/motion/AnimatedValue.h"

#include "engine/draw/Material.h"
#include "engine/motion/AnimationMachine.h"
#include "engine/scene/ClassTable.h"

namespace Velmora {

namespace {

/// Numbers that the value doesn't name stay as they are; a single one of a scale counts for all.
Vector3 Merge(Vector3 old, const TweenNumbers& value, int parts) {
  // With two parts, (10, 30) over an old (1, 2, 3) gives (10, 30, 3).
  return {value[0], parts > 1 ? value[1] : old.y, parts > 2 ? value[2] : old.z};
}

struct ObjectRow {
  std::string_view name;
  void (*write)(SceneObject& object, const TweenNumbers& value, int parts);
};
constexpr ObjectRow OBJECT_ROWS[] = {
    {"position", [](SceneObject& object, const TweenNumbers& value,
                    int parts) { object.SetLocalPosition(Merge(object.LocalPosition(), value, parts)); }},
    {"scale",
     [](SceneObject& object, const TweenNumbers& value, int parts) {
       object.SetLocalScale(parts == 1 ? Vector3(value[0], value[0], value[0])
                                       : Merge(object.LocalScale(), value, parts));
     }},
    {"angles",
     [](SceneObject& object, const TweenNumbers& value, int parts) {
       // A single angle turns about z. Otherwise the merge starts from an empty vector, not from
       // the old angles, so parts that aren't named don't keep what they had.
       object.SetLocalAngles(parts == 1 ? Vector3(0, 0, value[0]) : Merge({}, value, parts));
     }},
    {"active",
     [](SceneObject& object, const TweenNumbers& value, int) { object.SetActive(value[0] >= 0.5f); }},
};

// A row fits a field when both point to the same `FIELD_KIND` object; the addresses are compared,
// not the contents.
struct FieldRow {
  const FieldKind* kind;
  void (*write)(void* field, const TweenNumbers& value);
  /// The letters of its parts, which can be animated alone.
  std::string_view parts;
};
template <class T>
void WriteField(void* field, const TweenNumbers& value) {
  // Numbers between two keys are fractions: an int is rounded to the nearest, 2.5 to 3, and a bool
  // is on from one half up.
  if constexpr (std::is_same_v<T, int>) {
    *static_cast<T*>(field) = static_cast<int>(std::lround(value[0]));
  } else if constexpr (std::is_same_v<T, bool>) {
    *static_cast<T*>(field) = value[0] >= 0.5f;
  } else {
    *static_cast<T*>(field) = FromNumbers<T>(value);
  }
}
constexpr FieldRow FIELD_ROWS[] = {
    {&FIELD_KIND<float>, WriteField<float>, ""},        {&FIELD_KIND<int>, WriteField<int>, ""},
    {&FIELD_KIND<bool>, WriteField<bool>, ""},          {&FIELD_KIND<Vector2>, WriteField<Vector2>, "xy"},
    {&FIELD_KIND<Vector3>, WriteField<Vector3>, "xyz"}, {&FIELD_KIND<Color>, WriteField<Color>, "rgba"},
};

Component* FindComponent(const SceneObject& object, std::string_view className) {
  // Of several components with the same class name the first is animated.
  for (const Ref<Component>& component : object.All<Component>()) {
    if (component->Class().name == className) return component.operator->();
  }
  return nullptr;
}

// Takes the first name off the text: "Sprite.color.a" gives "Sprite" and leaves "color.a". Without
// a dot it gives everything and leaves an empty text.
std::string_view CutAtDot(std::string_view& text) {
  const std::size_t dot = std::min(text.find('.'), text.size());
  const std::string_view first = text.substr(0, dot);
  text.remove_prefix(std::min(dot + 1, text.size()));
  return first;
}

}  // namespace

AnimatedValue::AnimatedValue(Ref<SceneObject> animated, const AnimationTrack& track) {
  const Ref<SceneObject> object = track.object.empty() ? animated : animated->Find(track.object);
  if (!object) throw std::runtime_error("there is no object \"" + track.object + "\"");
  // Checked before the lookup, because the setters below read the first key to learn how many
  // numbers the value has.
  if (track.keys.empty()) throw std::runtime_error("\"" + track.value + "\" has no keys");
  track.value.find('.') == std::string::npos ? UseObject(object, track) : UseField(object, track);
}

void AnimatedValue::Write(const AnimationTrack& track, float time) const {
  if (!Lives::IsAlive(life)) return;
  if (text) {
    *text = track.TextAt(time);
  } else {
    write(track.At(time));
  }
}

void AnimatedValue::UseObject(Ref<SceneObject> object, const AnimationTrack& track) {
  for (const ObjectRow& row : OBJECT_ROWS) {
    if (row.name != track.value) continue;
    life = object.Life();
    // The first key's number of parts holds for the whole track, whatever later keys have.
    write = [object, set = row.write, parts = track.keys[0].parts](const TweenNumbers& value) {
      set(*object.operator->(), value, parts);
    };
    return;
  }
  throw std::runtime_error("an object has no \"" + track.value + "\" to animate");
}

void AnimatedValue::UseField(Ref<SceneObject> object, const AnimationTrack& track) {
  std::string_view names = track.value;
  const std::string_view className = CutAtDot(names), fieldName = CutAtDot(names);
  Component* component = FindComponent(*object.operator->(), className);
  const FieldInfo* field = component ? component->Class().Table().FindField(fieldName) : nullptr;
  if (field && field->kind == &FIELD_KIND<std::string>) {
    life = component->life;
    // Valid only as long as the component lives, hence the life taken above.
    text = reinterpret_cast<std::string*>(reinterpret_cast<char*>(component) + field->offset);
    return;
  }
  // Here the third name is a material value's. It is copied, since `names` only looks into the
  // track's text, and the first key decides between a number and a colour.
  if (field && field->kind == &FIELD_KIND<MaterialValues> && !names.empty()) {
    life = component->life;
    write = [values = reinterpret_cast<MaterialValues*>(reinterpret_cast<char*>(component) + field->offset),
             name = std::string(names), isNumber = track.keys[0].parts == 1](const TweenNumbers& value) {
      isNumber ? values->Set(name, value[0]) : values->Set(name, FromNumbers<Color>(value));
    };
    return;
  }
  // Goes through `SetEnabled` instead of writing to a field's address.
  if (component && fieldName == "enabled") {
    life = component->life;
    write = [component](const TweenNumbers& value) { component->SetEnabled(value[0] >= 0.5f); };
    return;
  }
  for (const FieldRow& row : FIELD_ROWS) {
    if (!field || field->kind != row.kind) continue;
    // For "Sprite.color.a" the place of "a" in "rgba" is 3, the fourth float. Longer names are
    // refused, because "gb" would be found in there too.
    const std::size_t part = names.empty() ? 0 : row.parts.find(names);
    if (part == std::string_view::npos || names.size() > 1) break;
    char* place = reinterpret_cast<char*>(component) + field->offset;
    life = component->life;
    if (names.empty()) {
      write = [place, set = row.write](const TweenNumbers& value) { set(place, value); };
    } else {
      // Counts on the parts lying one after another as floats, in the order of the row's letters.
      write = [number = reinterpret_cast<float*>(place) + part](const TweenNumbers& value) {
        *number = value[0];
      };
    }
    return;
  }
  throw std::runtime_error(object->Path() + " has no \"" + track.value + "\" to animate");
}

}  // namespace Velmora
