/*
 * Puts real sprites and texts where a template has placeholders. `InitializePlaceholders` walks an
 * object and calls `Fill` on each SpriteDataPlaceholder, which looks up its reference by name with
 * `FindNamed` and adds the component to its own object. Sprite2DBaseSpritePlaceholder has no
 * `Fill`, so the overload for a single collection does that work for it.
 * `InstantiateWithPlaceholders` does the filling while a copy is made, and `LoadLocalPlaceholders`
 * gathers references that can be used for it.
 */
#include "game/assets/SpritePlaceholders.h"

#include <algorithm>

#include "engine/draw/sprites/Sprite.h"
#include "engine/input/BoxCollider.h"
#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "game/assets/AssetBundleManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/BlackJackConfig.h"

namespace Velmora {
namespace {

// This and the overload for textures follow the pointer without a look, so `IsWhole` has to be
// true first.
const std::string& NameOf(const SpriteCollectionReference& reference) {
  return reference.SpriteCollection->name;
}
const std::string& NameOf(const SpriteFromTextureReference& reference) {
  return reference.SpriteTexture->name;
}
const std::string& NameOf(const FontDataReference& reference) { return reference.FontName; }

bool IsWhole(const SpriteCollectionReference& reference) { return reference.SpriteCollection != nullptr; }
bool IsWhole(const SpriteFromTextureReference& reference) { return reference.SpriteTexture != nullptr; }
// A font reference holds no pointer that could be null: its look has a default.
bool IsWhole(const FontDataReference&) { return true; }

// Skips empty entries and those that lack their collection or texture. The checks in the condition
// must keep their order, because `NameOf` follows the pointer that `IsWhole` has tested.
template <class Reference>
std::shared_ptr<Reference> FindNamed(const std::vector<std::shared_ptr<Reference>>& references,
                                     std::string_view name) {
  const auto found = std::find_if(references.begin(), references.end(), [name](const auto& each) {
    return each && IsWhole(*each) && NameOf(*each) == name;
  });
  return found == references.end() ? nullptr : *found;
}

/// None when the collection has no such sprite.
Ref<Sprite> AddSprite(Ref<SceneObject> object, const std::shared_ptr<SpriteCollection>& collection,
                      const std::string& name) {
  // Asked before the component is added, so a wrong name leaves no empty Sprite on the object.
  // `collection` must not be null here.
  if (!collection->Find(name)) {
    KQLog::LogError("Sprite Name not found in Collection! " + name + " in " + collection->name);
    return {};
  }
  const Ref<Sprite> sprite = object->Add<Sprite>();
  sprite->collection = collection;
  sprite->sprite = name;
  return sprite;
}

}  // namespace

void SpriteCollectionRefUtil::InitializePlaceholders(const SpriteDataReferences& references,
                                                     Ref<SceneObject> object) {
  if (!object) return;
  // The placeholders stay on their objects, so another call with the same object runs `Fill` on
  // them again.
  for (const auto& placeholder : object->AllBelow<SpriteDataPlaceholder>(Inactive::Include))
    placeholder->Fill(references);
}

// Unlike the overload above, this one logs a null object, and it removes each placeholder that it
// has dealt with.
void SpriteCollectionRefUtil::InitializePlaceholders(
    const std::shared_ptr<SpriteCollectionReference>& reference, Ref<SceneObject> object) {
  if (!object) return KQLog::LogError("InitializePlaceholders:  GameObject is null");
  if (!reference) return KQLog::LogError("InitializePlaceholders: SpriteCollectionsReference  null");
  const std::shared_ptr<SpriteCollection>& collection = reference->SpriteCollection;
  if (!collection)
    return KQLog::LogError("InitializePlaceholders: SpriteCollectionsReference.SpriteCollection is null");
  for (const auto& placeholder : object->AllBelow<Sprite2DBaseSpritePlaceholder>(Inactive::Include)) {
    // Placeholders of other collections stay, so the call can be repeated with the next
    // collection.
    if (placeholder->SpriteCollectionName != collection->name) continue;
    AddSprite(placeholder->Object(), collection, placeholder->SpriteName);
    // It goes even if the collection has no such sprite; `AddSprite` has logged that by then.
    Destroy(placeholder);
  }
}

Ref<SceneObject> SpriteCollectionRefUtil::InstantiateWithPlaceholders(
    Ref<SceneObject> original, std::shared_ptr<const SpriteDataReferences> references) {
  // The lambda holds its own share of the references, so they live as long as it does. Without
  // references this is a plain copy, and its placeholders stay unfilled.
  return Copy(original, {.beforeAwake = [references](Ref<SceneObject> copy) {
                if (references) InitializePlaceholders(*references, copy);
              }});
}

// Loads one asset after the other, in the order of the configured paths. `FindNamed` takes the
// first match, so of two assets with the same name the earlier path wins. What can't be found is
// left out without ending the rest, and `SpriteTextureRefs` stays empty.
Task<std::shared_ptr<SpriteDataReferences>> SpriteCollectionRefUtil::LoadLocalPlaceholders() {
  const Ref<AssetBundleManager> bundles = AssetBundleManager::GetInstance();
  const std::string main(BlackJackConfig::BUNDLE_MAIN);
  const auto references = std::make_shared<SpriteDataReferences>();
  for (const std::string_view path : BlackJackConfig::SPRITE_COLLECTION_REFERENCE_LOCATION) {
    const auto found = co_await bundles->GetAssetFromBundle<SpriteCollectionReference>(
        main, std::string(path), {.forceBundleLoad = true});
    if (found) references->SpriteCollectionRefs.push_back(found);
  }
  for (const std::string_view path : BlackJackConfig::FONT_DATA_REFERENCE_LOCATION) {
    const auto found = co_await bundles->GetAssetFromBundle<FontDataReference>(main, std::string(path),
                                                                               {.forceBundleLoad = true});
    if (found) references->FontDataRefs.push_back(found);
  }
  co_return references;
}

void PlaceholderGroup::Apply(Ref<SceneObject> root) const {
  if (!root) return KQLog::LogError("No root GameObject to Apply!");
  // The braces follow the order of the fields in SpriteDataReferences, which is collections,
  // fonts, textures. PlaceholderGroup declares its fonts first, so don't copy the order from
  // there.
  SpriteCollectionRefUtil::InitializePlaceholders({SpriteCollections, FontDatas, SpriteTextures}, root);
}

// A collection that the references don't know is passed over without a log entry, while a sprite
// missing from a known collection is logged by `AddSprite`.
void Sprite2DSpritePlaceholder::Fill(const SpriteDataReferences& references) {
  const auto reference = FindNamed(references.SpriteCollectionRefs, SpriteCollectionName);
  const Ref<Sprite> sprite =
      reference ? AddSprite(Object(), reference->SpriteCollection, SpriteName) : Ref<Sprite>();
  if (!sprite) return;
  sprite->color = color;
  // A sprite is scaled in two directions, so the z of the placeholder has no effect.
  sprite->scale = {scale.x, scale.y};
  // Comes last, so that an override gets a sprite whose collection, name, colour and scale are
  // set.
  Shape(sprite);
}

void Sprite2DSlicedSpritePlaceholder::Shape(Ref<Sprite> sprite) {
  sprite->kind = SpriteLayout::Kind::Sliced;
  sprite->size = dimensions;
  sprite->anchor = anchor;
  sprite->borderOnly = BorderOnly;
  if (!CreateBoxCollider) return;
  // Measured after kind, size and anchor are set, so that the collider gets the box of the
  // finished sprite.
  const Bounds box = sprite->LocalBounds();
  const Ref<BoxCollider> collider = Object()->Add<BoxCollider>();
  collider->center = box.center;
  collider->size = box.size;
}

// The name of the texture serves twice: `FindNamed` compares it with `SpriteFromTextureName`, and
// it then names the sprite in the collection that `CollectionOf` gives. An unknown name leaves the
// object as it was.
void Sprite2DSpriteFromTexturePlaceholder::Fill(const SpriteDataReferences& references) {
  const auto reference = FindNamed(references.SpriteTextureRefs, SpriteFromTextureName);
  if (!reference) return;
  const Ref<Sprite> sprite =
      AddSprite(Object(), CollectionOf(reference->SpriteTexture), reference->SpriteTexture->name);
  sprite->anchor = anchor;
}

void Sprite2DTextMeshPlaceholder::Fill(const SpriteDataReferences& references) {
  const auto reference = FindNamed(references.FontDataRefs, FontName);
  if (!reference) return;
  const Ref<RichText> mesh = Object()->Add<RichText>();
  mesh->look = reference->FontData;
  mesh->text = text;
  mesh->anchor = anchor;
  mesh->letterSpacing = spacing;
  mesh->lineSpacing = lineSpacing;
  mesh->color = color;
  // Multiplies the size that the new text starts with, and only by y: a scale of (3, 0.5, 1)
  // halves the text, and the 3 does nothing. The default scale of one keeps the size.
  mesh->size *= scale.y;
  mesh->markup = inlineStyling;
  mesh->width = float(wordWrapWidth);
}

// Replaces whatever list there was and switches its components off at once. `Awake` doesn't call
// this; it works on the list as it finds it.
void PlaceholderSleeper::Init() {
  CustomComponents = Object()->All<Component>();
  // The sleeper is itself one of the object's components, and without this line `SetAll` would
  // switch it off too.
  std::erase(CustomComponents, Ref<Component>(this));
  SetAll(false);
}

void PlaceholderSleeper::SetAll(bool on) {
  // The list may have empty entries, which are passed over.
  for (const auto& component : CustomComponents)
    if (component) component->SetEnabled(on);
}

// The copy becomes a child of this object or, with the flag off, a sibling of it.
// `InstantiatedObject` stays empty if there was nothing to copy.
void NestedTemplateLoader::Awake() {
  Component::Awake();
  InstantiatedObject =
      Copy(TemplateToLoad,
           {.parent = ParentToThisObjectInsteadOfParentOfThisObject ? Object() : Object()->Parent(),
            .position = StartPosition});
  if (!InstantiatedObject) return;
  InstantiatedObject->name = ClonedSceneObjectName;
  // Set on the finished copy, so `StartActive` decides over whatever state the template had.
  InstantiatedObject->SetActive(StartActive);
}

void SpriteCollectionReference::Describe(ClassTable& table) {
  table.Fields<&SpriteCollectionReference::SpriteCollection>();
}

void FontDataReference::Describe(ClassTable& table) {
  table.Fields<&FontDataReference::FontName, &FontDataReference::FontData>();
}

void SpriteFromTextureReference::Describe(ClassTable& table) {
  table.Fields<&SpriteFromTextureReference::SpriteTexture>();
}

void PlaceholderGroup::Describe(ClassTable& table) {
  table.Fields<&PlaceholderGroup::FontDatas, &PlaceholderGroup::SpriteCollections,
               &PlaceholderGroup::SpriteTextures>();
}

void Sprite2DBaseSpritePlaceholder::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&Sprite2DBaseSpritePlaceholder::SpriteCollectionName,
               &Sprite2DBaseSpritePlaceholder::SpriteName>();
}

// `Describe` is static and thus not virtual, so each class has to call that of its base, or the
// fields of the base would be missing from the table.
void Sprite2DSpritePlaceholder::Describe(ClassTable& table) {
  SpriteDataPlaceholder::Describe(table);
  using This = Sprite2DSpritePlaceholder;
  table.Fields<&This::SpriteCollectionName, &This::SpriteName, &This::color, &This::scale>();
}

// The base adds its own four fields, from the collection's name to the scale; these four come on
// top.
void Sprite2DSlicedSpritePlaceholder::Describe(ClassTable& table) {
  Sprite2DSpritePlaceholder::Describe(table);
  using This = Sprite2DSlicedSpritePlaceholder;
  table.Fields<&This::CreateBoxCollider, &This::dimensions, &This::anchor, &This::BorderOnly>();
}

void Sprite2DSpriteFromTexturePlaceholder::Describe(ClassTable& table) {
  SpriteDataPlaceholder::Describe(table);
  table.Fields<&Sprite2DSpriteFromTexturePlaceholder::SpriteFromTextureName,
               &Sprite2DSpriteFromTexturePlaceholder::anchor>();
}

void Sprite2DTextMeshPlaceholder::Describe(ClassTable& table) {
  SpriteDataPlaceholder::Describe(table);
  using This = Sprite2DTextMeshPlaceholder;
  table.Fields<&This::FontName, &This::text, &This::anchor, &This::spacing, &This::lineSpacing, &This::color,
               &This::scale, &This::inlineStyling, &This::wordWrapWidth>();
}

void PlaceholderSleeper::Describe(ClassTable& table) {
  Component::Describe(table);
  // Listed as a field because `Awake` needs the components before anybody has called `Init`.
  table.Fields<&PlaceholderSleeper::CustomComponents>();
  table.Operations<&PlaceholderSleeper::Init, &PlaceholderSleeper::Apply>();
}

void NestedTemplateLoader::Describe(ClassTable& table) {
  Component::Describe(table);
  using This = NestedTemplateLoader;
  // `InstantiatedObject` is left out: it is a result of `Awake`, not a setting.
  table.Fields<&This::TemplateToLoad, &This::StartPosition, &This::ClonedSceneObjectName, &This::StartActive,
               &This::ParentToThisObjectInsteadOfParentOfThisObject>();
}

}  // namespace Velmora
