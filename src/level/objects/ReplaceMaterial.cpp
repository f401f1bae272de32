/*
 * Gives a placed object the material that Skin selects, together with the colour and surface
 * values chosen for it. OnStarted first brings Skin into range, then applies the look through
 * RefreshReplacement, and only after that starts to listen for changes. In the level editor, two
 * global events keep the look and the visible inspector fields up to date. The three
 * IsUsingCustomColor questions steer both what is passed to the object and which fields are
 * hidden. _applied holds the look of the last refresh, so that events without a change to it cost
 * no new replacement.
 */
#include "level/objects/ReplaceMaterial.h"
#include "core/foundation/GlobalEventManager.h"
#include "editor/LevelEditorToolManager.h"
#include "engine/ui/Sprite.h"
#include "flow/GameModeManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/objects/SharedMaterialManager.h"

namespace tarnwick
{

void ReplaceMaterial::Describe(TypeOf<ReplaceMaterial>& type)
{
    const IncludeInLevelEditor share{.MinValue = 0, .MaxValue = 1};
    type.Field("Skin", &ReplaceMaterial::Skin).IncludeInLevelEditor();
    type.Field("Color", &ReplaceMaterial::Color).IncludeInLevelEditor();
    type.Field("GlowAmount", &ReplaceMaterial::GlowAmount).IncludeInLevelEditor({.CanBeAnimated = true});
    type.Field("Alpha", &ReplaceMaterial::Alpha).IncludeInLevelEditor(share);
    type.Field("Metallic", &ReplaceMaterial::Metallic).IncludeInLevelEditor(share);
    type.Field("Smoothness", &ReplaceMaterial::Smoothness).IncludeInLevelEditor(share);
    type.Field("MaterialOptions", &ReplaceMaterial::MaterialOptions);
    type.Field("DropdownOptions", &ReplaceMaterial::DropdownOptions);
    type.Field("ForceEmission", &ReplaceMaterial::ForceEmission);
    type.Field("ForceColorSelect", &ReplaceMaterial::ForceColorSelect);
    type.Method("CycleToNextMaterial", &ReplaceMaterial::CycleToNextMaterial).CallFromAnimation();
    type.Method("CycleToPreviousMaterial", &ReplaceMaterial::CycleToPreviousMaterial).CallFromAnimation();
}

void ReplaceMaterial::OnStarted()
{
    // An index outside the list becomes the last one: with 3 skins, both 7 and -1 turn into 2. An
    // empty list leaves -1, for which skin() returns null before it looks at the index.
    if (const int count = static_cast<int>(MaterialOptions.size()); Skin < 0 || Skin >= count)
        Skin = count - 1;
    _objectPlacedInLevel = Find<ObjectPlacedInLevel>();
    if (!_objectPlacedInLevel)
        return;
    RefreshReplacement();
    _objectPlacedInLevel->AddFloatValueAnimationChangedListener(
        {this, &ReplaceMaterial::onFloatValueChangedFromAnimation});
    if (!GameModeManager::IsInLevelEditor())
        return;
    if (_objectPlacedInLevel->IsCurrentlySelected()) // it was selected when it was placed, before it had its skin
        _objectPlacedInLevel->RefreshSelectionVisuals();
    refreshColorPickerHidden();
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::LevelEditorDropdownChanged, this,
                            &ReplaceMaterial::refreshColorFieldVisibilityIfSelected);
    events.AddEventListener(GlobalEvents::LevelEditorLevelChanged, this,
                            &ReplaceMaterial::performReplacementIfSelected);
}

std::shared_ptr<Material> ReplaceMaterial::skin() const
{
    if (MaterialOptions.empty())
        return nullptr;
    // Skin can be set again after OnStarted has corrected it. A negative value becomes a huge
    // size_t here, so this one comparison catches both ends, and either falls back to the last
    // skin.
    const auto index = static_cast<size_t>(Skin);
    return index < MaterialOptions.size() ? MaterialOptions[index] : MaterialOptions.back();
}

bool ReplaceMaterial::IsUsingCustomColorWithTransparency() const
{
    // Pointers are compared, so a copy of the transparent material does not count as the shared
    // one.
    return skin() == SharedMaterialManager::Instance()->SharedTransparentMaterial;
}

// The three questions build on each other: a transparent skin also glows, and a skin that glows
// also takes the colour. Whoever adds a kind of skin must keep that order, because the fields are
// hidden by it.
bool ReplaceMaterial::IsUsingCustomColorWithGlow() const
{
    return ForceEmission || skin() == SharedMaterialManager::Instance()->SharedEmissiveMaterial ||
           IsUsingCustomColorWithTransparency();
}

bool ReplaceMaterial::IsUsingCustomColor() const
{
    return ForceColorSelect || skin() == SharedMaterialManager::Instance()->SharedFlatColorMaterial ||
           IsUsingCustomColorWithGlow();
}

void ReplaceMaterial::cycle(int step)
{
    // Adding count keeps the remainder from going negative: with 3 skins, stepping back from 0
    // gives (0 - 1 + 3) % 3 = 2, and stepping on from 2 gives 6 % 3 = 0.
    if (const int count = static_cast<int>(MaterialOptions.size()); count > 0)
        Skin = (std::clamp(Skin, 0, count - 1) + step + count) % count;
    RefreshReplacement();
}

void ReplaceMaterial::RefreshReplacement()
{
    _applied = look();
    // Looks for the placed object itself instead of using _objectPlacedInLevel, so it also works
    // before OnStarted has set that.
    if (ObjectPlacedInLevel* placed = Find<ObjectPlacedInLevel>(); placed && skin())
        performReplacement(*placed);
}

void ReplaceMaterial::performReplacement(ObjectPlacedInLevel& objectPlacedInLevel) const
{
    objectPlacedInLevel.SwapMaterialOut(skin(), Color, GlowAmount, Metallic, Smoothness, Alpha, IsUsingCustomColor(),
                                        IsUsingCustomColorWithGlow(), IsUsingCustomColorWithTransparency());
}

// The event is global and also arrives for changes elsewhere, hence the comparison with _applied.
// While a tool is active, _applied stays as it was, so a later event still finds the difference
// and shows it.
void ReplaceMaterial::performReplacementIfSelected()
{
    // A new skin is shown immediately. After any other change, the object keeps its selected look.
    if (_objectPlacedInLevel->IsCurrentlySelected() && !(look() == _applied) &&
        !LevelEditorToolManager::Instance()->IsAnyToolActive())
        RefreshReplacement();
}

void ReplaceMaterial::refreshColorFieldVisibilityIfSelected()
{
    if (!_objectPlacedInLevel->IsCurrentlySelected())
        return;
    refreshColorPickerHidden();
    // Sent after the flags are set, so that listeners find them up to date.
    DispatchEvent(GlobalEvents::LevelEditorFieldVisibilityChanged);
}

void ReplaceMaterial::refreshColorPickerHidden()
{
    const bool coloured = IsUsingCustomColor(), glows = IsUsingCustomColorWithGlow();
    for (const auto& value : _objectPlacedInLevel->GetCustomInspectorValues())
    {
        if (value->GetComponent() != this)
            continue;
        // A flat colour shows Color, Smoothness and Metallic; the emissive skin shows Color and
        // GlowAmount; the transparent one adds Alpha to these two. Any other skin hides all five,
        // unless ForceEmission or ForceColorSelect is set.
        if (const std::string& field = value->FieldName; field == "Color")
            value->SetTemporarilyHidden(!coloured);
        else if (field == "GlowAmount")
            value->SetTemporarilyHidden(!glows);
        else if (field == "Smoothness" || field == "Metallic")
            value->SetTemporarilyHidden(glows || !coloured);
        else if (field == "Alpha")
            value->SetTemporarilyHidden(!IsUsingCustomColorWithTransparency());
    }
}

void ReplaceMaterial::onFloatValueChangedFromAnimation(const std::string&)
{
    // An animation can call this very often, so only the colour and glow are passed on, without
    // another swap of the material.
    _objectPlacedInLevel->SetGlowAmountOfMaterial(Color, GlowAmount);
}

std::vector<DropdownOptionData> ReplaceMaterial::GetDropdownOptions(const std::string&)
{
    const SharedMaterialManager* shared = SharedMaterialManager::Instance();
    // Earlier entries are kept between calls, so this starts at the first material that has none
    // yet.
    for (size_t i = _optionsWithSprites.size(); i < MaterialOptions.size(); ++i)
    {
        const std::shared_ptr<Material>& material = MaterialOptions[i];
        DropdownOptionData& option = _optionsWithSprites.emplace_back();
        // Without a caption, "Skins/Steel" is listed as "Steel". If the path has no slash, rfind
        // returns npos, which wraps to 0 when 1 is added, and the whole path is used.
        if (i < DropdownOptions.size())
            option.Text = DropdownOptions[i];
        else if (material)
            option.Text = material->Path.substr(material->Path.rfind('/') + 1);
        if (shared && (material == shared->SharedFlatColorMaterial || material == shared->SharedEmissiveMaterial ||
                       material == shared->SharedTransparentMaterial))
            option.Picture = shared->LevelEditorColorPickerSprite;
        else if (material && material->Texture())
            option.Picture = Sprite::Of(material->Texture());
    }
    return _optionsWithSprites;
}

} // namespace tarnwick
