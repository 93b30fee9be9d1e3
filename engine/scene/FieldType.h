#pragma once
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "engine/scene/TemplateLibrary.h"
#include "engine/value/json/JsonType.h"

namespace Velmora {

class ClassTable;

/// What a field that is read from a template may need besides its own text.
struct FieldContext {
  /// The object that has the component; paths start from it.
  Ref<SceneObject> holder;
  /// The template's own bundle, and behind it the built-in resources.
  TemplateLibrary& library;
  std::vector<JsonError> errors;

  /// Reads one part of a value. What is wrong with it is noted under `step`, and the rest can go on.
  template <class Read>
  void Part(std::string_view step, const Json& part, const Read& read) {
    const std::size_t before = errors.size();
    try {
      read();
    } catch (const JsonError& error) {
      errors.push_back(error);
    } catch (const std::exception& error) {
      errors.emplace_back(part.Line(), error.what());
    }
    for (std::size_t i = before; i < errors.size(); ++i) errors[i] = errors[i].Below(step);
  }
  /// "../Body/Title", or {"template": "dialogs/card"}; null is none. Throws when nothing is there.
  Ref<SceneObject> Object(const Json& json) const;
};

/// Knows which object or component of a copied tree became which in the copy.
class CopyMap {
 public:
  CopyMap() : copy(++copies) {}
  CopyMap(const CopyMap&) = delete;
  CopyMap& operator=(const CopyMap&) = delete;

  void Add(const Target& original, const Target& twin);
  /// The same in the copy; references that lead out of the tree stay.
  template <class T>
  Ref<T> Lead(const Ref<T>& ref) const {
    const Twin* twin = Find(ref.Life());
    if (!twin) return ref;
    return {reinterpret_cast<T*>(reinterpret_cast<char*>(ref.operator->()) + twin->way), twin->life};
  }

 private:
  struct Twin {
    std::uint32_t copy = 0, turn = 0;
    LifeId life;
    std::ptrdiff_t way = 0;  ///< from the original's address to the twin's
  };
  const Twin* Find(LifeId original) const {
    const Twin* twin = original.slot < twins.size() ? &twins[original.slot] : nullptr;
    return twin && twin->copy == copy && twin->turn == original.turn ? twin : nullptr;
  }
  // By the originals' slots among all lives; kept from copy to copy, since clearing it would cost more than
  // the copy does.
  static std::vector<Twin> twins;
  static std::uint32_t copies;
  const std::uint32_t copy;
};

/// Throws when it is no list.
std::span<const Json> ListItems(const Json& json);

/// For types whose copies are simply assigned.
template <class T>
struct PlainField {
  static void Copy(T& to, const T& from, const CopyMap&) { to = from; }
};

/// How a field of type T is read from a template and copied with its object. This one serves whatever can be
/// read from JSON: numbers, flags, texts, named enumerations, vectors, colours. Another type is one
/// specialisation in its own header:
///
///   template <>
///   struct FieldType<Gradient> : PlainField<Gradient> {
///     static void Read(Gradient& field, const Json& json, FieldContext&) {
///       field = {As<Color>(json["top"]), As<Color>(json["bottom"])};  // throws JsonError when it can't
///     }
///   };
template <class T, class = void>
struct FieldType : PlainField<T> {
  static void Read(T& field, const Json& json, FieldContext&) { ReadJson(json, field); }
};

/// Something of the scene, by its path from the object that holds it.
template <class T>
struct FieldType<Ref<T>> {
  static void Read(Ref<T>& field, const Json& json, FieldContext& context) {
    const Ref<SceneObject> object = context.Object(json);
    if constexpr (std::is_same_v<T, SceneObject>) {
      field = object;
    } else {
      field = object ? object->template Get<T>() : Ref<T>();
      if (object && !field)
        throw JsonError(json.Line(),
                        object->Path() + " has no " + std::string(WithoutNamespace(FullNameOf<T>())));
    }
  }
  static void Copy(Ref<T>& to, const Ref<T>& from, const CopyMap& copies) { to = copies.Lead(from); }
};

/// An asset or a data asset, by its path in the bundle. A data asset may also be written out in its place.
template <class T>
struct FieldType<std::shared_ptr<T>> : PlainField<std::shared_ptr<T>> {
  static void Read(std::shared_ptr<T>& field, const Json& json, FieldContext& context) {
    if constexpr (IS_RECORD<T>) {
      if (json.Is(Json::Kind::Object)) {
        const auto record = std::make_shared<std::remove_const_t<T>>();
        field = record;
        return FieldType<std::remove_const_t<T>>::Read(*record, json, context);
      }
    }
    const std::string path = As<std::string>(json);
    field = path.empty() ? nullptr : context.library.Asset<std::remove_const_t<T>>(path);
    if (!path.empty() && !field)
      throw JsonError(json.Line(),
                      "there is no " + std::string(WithoutNamespace(FullNameOf<T>())) + " \"" + path + "\"");
  }
};

template <class T>
  requires(!std::is_same_v<T, bool>)
struct FieldType<std::vector<T>> {
  static void Read(std::vector<T>& field, const Json& json, FieldContext& context) {
    const auto items = ListItems(json);
    field.clear();
    field.resize(items.size());
    for (std::size_t i = 0; i < items.size(); ++i) {
      context.Part("[" + std::to_string(i) + "]", items[i],
                   [&] { FieldType<T>::Read(field[i], items[i], context); });
    }
  }
  static void Copy(std::vector<T>& to, const std::vector<T>& from, const CopyMap& copies) {
    to.resize(from.size());
    for (std::size_t i = 0; i < from.size(); ++i) FieldType<T>::Copy(to[i], from[i], copies);
  }
};

template <class T>
struct FieldType<std::optional<T>> {
  static void Read(std::optional<T>& field, const Json& json, FieldContext& context) {
    FieldType<T>::Read(field.emplace(), json, context);
  }
  static void Copy(std::optional<T>& to, const std::optional<T>& from, const CopyMap& copies) {
    if (from) {
      FieldType<T>::Copy(to.emplace(), *from, copies);
    } else {
      to.reset();
    }
  }
};

}  // namespace Velmora
