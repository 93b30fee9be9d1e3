/*
 * Builds object trees and data records from JSON texts when they are first asked for, and keeps
 * them by path in small letters. Find hands a text to ReadText, which parses it and logs the
 * errors; in between, a TreeReader makes the top object, shapes the tree and fills the components'
 * fields last. Nesting and fields can both lead back into Find while an entry is unfinished, so
 * the entry is in the map from the start, and its flags tell how far it is.
 */
#include "engine/scene/TemplateLibrary.h"

#include "engine/scene/Builder.h"
#include "engine/scene/ClassList.h"
#include "engine/scene/ClassTable.h"
#include "engine/scene/Layers.h"
#include "engine/value/Text.h"
#include "engine/world/Log.h"
#include "engine/world/World.h"

namespace Velmora {
namespace {

constexpr const char *TEMPLATE_ENDING = ".prefab", *DATA_ENDING = ".asset";
constexpr Json::Limits LIMITS{.relaxed = true};

constexpr int MOST_NESTING = 50;
// For all that one text nests. If each template in a chain held two of the one before, starting
// from a single object, the 13th would nest 16382, so a limit on depth alone is not enough.
constexpr std::size_t MOST_NESTED_OBJECTS = 10000;

std::size_t CountObjects(Ref<SceneObject> object) {
  std::size_t count = 1;
  for (const auto& child : object->Children()) count += CountObjects(child);
  return count;
}

// A single number counts for all three axes: 2 gives {2, 2, 2}.
Vector3 ReadScale(const Json& json) {
  if (!json.Is(Json::Kind::Number)) return As<Vector3>(json);
  const float scale = As<float>(json);
  return {scale, scale, scale};
}

/// What a text may say of an object itself; members with a capital are its components.
constexpr struct {
  std::string_view key;
  void (*read)(SceneObject& object, const Json& json);
} OBJECT_MEMBERS[] = {
    {"name", [](SceneObject& object, const Json& json) { object.name = As<std::string>(json); }},
    {"position", [](SceneObject& object, const Json& json) { object.SetLocalPosition(As<Vector3>(json)); }},
    {"angles", [](SceneObject& object, const Json& json) { object.SetLocalAngles(As<Vector3>(json)); }},
    {"scale", [](SceneObject& object, const Json& json) { object.SetLocalScale(ReadScale(json)); }},
    {"layer", [](SceneObject& object, const Json& json) { object.layer = The<LayerNames>().Read(json); }},
    {"onRealTime", [](SceneObject& object, const Json& json) { object.onRealTime = As<bool>(json); }},
    {"active", [](SceneObject& object, const Json& json) { object.SetActive(As<bool>(json)); }},
    {"tag", [](SceneObject& object, const Json& json) { object.tag = As<std::string>(json); }},
};

/// Who has no layer of its own is on its parent's.
void SpreadLayer(Ref<SceneObject> object) {
  // The child gets its layer before its own children are visited, so a layer at the top reaches
  // down through all levels that have none.
  for (const auto& child : object->Children()) {
    if (!child->layer) child->layer = object->layer;
    SpreadLayer(child);
  }
}

}  // namespace

/// Builds a tree in two steps: first all objects and components, then the components' fields, which may refer
/// to any of them.
class TemplateLibrary::TreeReader {
 public:
  explicit TreeReader(FieldContext& context) : context(context) {}

  /// With what it has from a nested template; its own members follow by `Read`.
  SceneObject* NewObject(const Json& json) {
    SceneObject* object = nullptr;
    context.Part("template", json["template"], [&] { object = CopyOfNested(json["template"]); });
    return object ? object : Builder::New("Object");
  }

  // Layers are spread only when the whole tree stands, since "layer" may come after "children" in
  // the text.
  void Shape(SceneObject& object, const Json& json) {
    ReadMembers(object, json);
    SpreadLayer(&object);
  }

  // Keeps the order of the list: where a nested template's text was read again, its values come
  // first and the outer ones replace them. Templates that a field asks for have a TreeReader of
  // their own, so the list doesn't grow meanwhile.
  void Fill() {
    for (const Filling& filling : fillings) {
      context.holder = filling.component->Object();
      context.Part(filling.component->Class().name, *filling.json, [&] {
        ReadFields(filling.component->Class().Table(), filling.component.operator->(), *filling.json,
                   context);
      });
    }
  }

 private:
  // `json` points into the parsed text, so Fill must run before ReadText lets go of it.
  struct Filling {
    Ref<Component> component;
    const Json* json;
  };

  SceneObject* CopyOfNested(const Json& json) {
    if (!json.HasValue()) return nullptr;
    const std::string path = As<std::string>(json);
    const Entry* const nested = context.library.Find(path);
    if (!nested || !nested->top) throw JsonError(json.Line(), "there is no template \"" + path + "\"");
    // Its tree is still growing and this copy would become part of it, as when a child of A names
    // A as its template.
    if (!nested->isShaped) throw JsonError(json.Line(), "\"" + path + "\" contains itself");
    // Counted before the copy is made. The sum stays over the limit, so later nested templates of
    // this text fail as well.
    nestedObjects += CountObjects(nested->top);
    if (nestedObjects > MOST_NESTED_OBJECTS)
      throw JsonError(json.Line(), "with \"" + path + "\" it has too many objects");
    // Say a field of A refers to B, and B nests A: A is shaped by then but not complete, so B gets
    // its A from A's text, which `json` holds for just that time.
    if (nested->complete) return Builder::CopyOf(*nested->top);
    // One of its fields has led here, so there is nothing whole to copy yet.
    SceneObject* const object = NewObject(*nested->json);
    object->name = nested->top->name;
    ReadMembers(*object, *nested->json);
    return object;
  }

  void ReadMembers(SceneObject& object, const Json& json) {
    if (!json.Is(Json::Kind::Object)) Unexpected(json, "an object in braces");
    for (const auto [key, value] : json.Members()) {
      context.Part(key, value, [&] { ReadMember(object, key, value); });
    }
  }

  void ReadMember(SceneObject& object, std::string_view key, const Json& json) {
    if (key == "template") return;
    if (key == "children") return ReadChildren(object, json);
    if (key == "change") return ReadChanges(object, json);
    if (!key.empty() && key[0] >= 'A' && key[0] <= 'Z') return ReadComponents(object, key, json);
    for (const auto& [name, read] : OBJECT_MEMBERS) {
      if (name == key) return read(object, json);
    }
    throw JsonError(json.Line(), "there is no such thing; components begin with a capital");
  }

  void ReadChildren(SceneObject& object, const Json& json) {
    std::size_t index = 0;
    for (const Json& each : ListItems(json)) {
      context.Part("[" + std::to_string(index++) + "]", each, [&] {
        SceneObject* const child = NewObject(each);
        // Put in first: if a member throws, the child already belongs to the tree.
        Builder::Put(*child, object);
        ReadMembers(*child, each);
      });
    }
  }

  /// In a nested template: what differs below its top object.
  void ReadChanges(SceneObject& object, const Json& json) {
    for (const auto [path, change] : json.Members()) {
      context.Part(path, change, [&] {
        const Ref<SceneObject> below = object.Find(path);
        if (!below) throw JsonError(change.Line(), "there is no such object");
        ReadMembers(*below.operator->(), change);
      });
    }
  }

  /// Several components of one class stand in a list.
  void ReadComponents(SceneObject& object, std::string_view name, const Json& json) {
    const ClassInfo* const info = The<ClassList>().Find(name);
    if (!info) throw JsonError(json.Line(), "there is no such class");
    if (!json.Is(Json::Kind::List)) return ReadComponent(object, *info, 0, json);
    // The i-th in the list goes to the i-th component of that class: with two from a nested
    // template and three in the list, two are filled anew and the third is added.
    for (std::size_t i = 0; i < json.Size(); ++i) ReadComponent(object, *info, i, json[i]);
  }

  /// A nested template may have it already.
  void ReadComponent(SceneObject& object, const ClassInfo& info, std::size_t index, const Json& json) {
    std::vector<Ref<Component>> known = object.All<Component>();
    std::erase_if(known, [&info](const auto& component) { return &component->Class() != &info; });
    fillings.push_back({index < known.size() ? known[index] : Builder::Add(object, info), &json});
  }

  FieldContext& context;
  std::vector<Filling> fillings;
  std::size_t nestedObjects = 0;
};

std::span<const Json> ListItems(const Json& json) {
  if (!json.Is(Json::Kind::List)) Unexpected(json, "a list");
  return json.Items();
}

// No value or an empty text gives none. Braces name a template, and the result is that template
// itself, not a copy; a text is a path from the holder. What is named but not found throws.
Ref<SceneObject> FieldContext::Object(const Json& json) const {
  if (!json.HasValue()) return {};
  if (json.Is(Json::Kind::Object)) {
    const std::string path = As<std::string>(json["template"]);
    const Ref<SceneObject> found = library.Template(path);
    return found ? found : throw JsonError(json.Line(), "there is no template \"" + path + "\"");
  }
  const std::string path = As<std::string>(json);
  if (path.empty()) return {};
  // A data asset has no holder, so a path fails there.
  const Ref<SceneObject> found = holder ? holder->Find(path) : Ref<SceneObject>();
  return found ? found : throw JsonError(json.Line(), "there is no object \"" + path + "\"");
}

// `start` must point to an object of the class that the table describes, as each field is written
// at its offset in bytes from there. Fields that the text doesn't name keep the value they had.
void ReadFields(const ClassTable& table, void* start, const Json& json, FieldContext& context) {
  if (!json.Is(Json::Kind::Object)) Unexpected(json, "fields in braces");
  for (const auto [key, value] : json.Members()) {
    context.Part(key, value, [&] {
      const FieldInfo* const field = table.FindField(key);
      if (!field) throw JsonError(value.Line(), "there is no such field");
      field->kind->read(static_cast<char*>(start) + field->offset, value, context);
    });
  }
}

TemplateLibrary::TemplateLibrary(AssetSource& files, TemplateLibrary* behind)
    : files(files), behind(behind) {}

TemplateLibrary::~TemplateLibrary() {
  for (const auto& [path, entry] : templates) {
    if (entry.top) Builder::Free(entry.top);
  }
}

/// Reads the text's JSON, hands it to `build`, and logs all that was wrong.
template <class Build>
void TemplateLibrary::ReadText(std::string_view path, std::string_view text, const Build& build) {
  FieldContext context{{}, *this, {}};
  try {
    const Json json = Json::Parse(text, LIMITS);
    if (!json.Is(Json::Kind::Object)) Unexpected(json, "an object in braces");
    build(json, context);
  } catch (const JsonError& error) {
    context.errors.push_back(error);
  }
  for (const JsonError& error : context.errors) {
    const std::string place = error.Place().empty() ? "" : error.Place() + ": ";
    LogError(std::string(path) + ":" + std::to_string(error.Line()) + ": " + place + error.Message());
  }
}

const TemplateLibrary::Entry* TemplateLibrary::Find(std::string_view path) {
  const std::string key = ToLower(path);
  // A failed or unfinished entry counts as known, too: a bad text is logged once, and a circle
  // doesn't start over.
  if (const auto known = templates.find(key); known != templates.end()) return &known->second;
  const std::optional<std::string> text = files.Text(std::string(path) + TEMPLATE_ENDING);
  if (!text) return behind ? behind->Find(path) : nullptr;

  if (building == MOST_NESTING) {
    LogError(std::string(path) + ": templates are nested too deep");
    return nullptr;
  }
  ++building;
  // This reference outlasts the nested calls that add entries, as a std::map doesn't move its
  // elements.
  Entry& entry = templates[key];
  ReadText(path, *text, [&](const Json& json, FieldContext& context) {
    TreeReader reader(context);
    // Known from now on: what it refers to may refer back to it.
    entry.top = reader.NewObject(json);
    // "Props/Door" gives "Door"; without a slash, npos + 1 is 0 and the whole path stays.
    entry.top->name = path.substr(path.rfind('/') + 1);
    reader.Shape(*entry.top, json);
    // Must be set before Fill, as fields may ask for templates that nest this one.
    entry.isShaped = true;
    entry.json = &json;
    reader.Fill();
  });
  --building;
  entry.json = nullptr;
  // Also after an error that broke off the reading: what stands by then is used.
  entry.isShaped = true;
  entry.complete = true;
  return &entry;
}

Ref<SceneObject> TemplateLibrary::Template(std::string_view path) {
  const Entry* const found = Find(path);
  return found ? found->top : nullptr;
}

bool TemplateLibrary::IsBuilt(std::string_view path) const { return templates.contains(ToLower(path)); }

std::shared_ptr<void> TemplateLibrary::Data(std::string_view path, const std::type_info& type,
                                            const ClassTable& (*table)(), std::shared_ptr<void> (*make)()) {
  // With the type, since one text asked for as two types gives two records.
  const auto key = std::make_pair(ToLower(path), std::type_index(type));
  if (const auto known = data.find(key); known != data.end()) return known->second;
  const std::optional<std::string> text = files.Text(std::string(path) + DATA_ENDING);
  if (!text) return {};

  // Kept before it is read: a field that leads back here finds this record instead of starting
  // again.
  const std::shared_ptr<void> record = data[key] = make();
  ReadText(path, *text, [&](const Json& json, FieldContext& context) {
    ReadFields(table(), record.get(), json, context);
  });
  return record;
}

}  // namespace Velmora
