// Stands in until the JSON code is here; then this file goes.
#include "engine/scene/ClassTable.h"

#if !__has_include("engine/value/JsonType.h")
namespace Velmora {
std::span<const Json> ListItems(const Json& json) { return json.Items(); }
Ref<SceneObject> FieldContext::Object(const Json&) const { return {}; }
void ReadFields(const ClassTable&, void*, const Json&, FieldContext&) {}
std::shared_ptr<void> TemplateLibrary::Data(std::string_view, const std::type_info&, void (*)(ClassTable&),
                                            std::shared_ptr<void> (*)()) {
  return {};
}
}  // namespace Velmora
#endif
