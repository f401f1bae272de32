#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/render/Material.h"
#include "engine/world/Component.h"
#include "level/objects/InspectorInterfaces.h"

namespace tarnwick
{

class ObjectPlacedInLevel;

/// Lets a level choose the skin of a placed object. For the skins of SharedMaterialManager, it also sets the colour.
class ReplaceMaterial : public Component, public IDropdownOptions
{
public:
    /// Index into MaterialOptions.
    int Skin = 0;
    Colour Color = Colour::White();
    float GlowAmount = 0;
    float Alpha = 1;
    float Metallic = 0, Smoothness = 0;

    std::vector<std::shared_ptr<Material>> MaterialOptions;
    /// One caption per skin. A skin without one is listed under its file name.
    std::vector<std::string> DropdownOptions;
    /// Makes every skin glow, or take the colour.
    bool ForceEmission = false, ForceColorSelect = false;

    static void Describe(TypeOf<ReplaceMaterial>& type);
    void OnStarted() override;

    bool IsUsingCustomColorWithTransparency() const;
    bool IsUsingCustomColorWithGlow() const;
    bool IsUsingCustomColor() const;
    void CycleToNextMaterial() { cycle(1); }
    void CycleToPreviousMaterial() { cycle(-1); }
    void RefreshReplacement();

    std::vector<DropdownOptionData> GetDropdownOptions(const std::string& fieldName) override;
    bool ShouldShowDropdownOptions(const std::string&) override { return true; }
    bool HasDropDownForValue(const std::string& fieldName) override { return fieldName == "Skin"; }

private:
    using Look = std::tuple<int, Colour, float, float, float, float>;
    Look look() const { return {Skin, Color, GlowAmount, Alpha, Metallic, Smoothness}; }
    std::shared_ptr<Material> skin() const;
    void cycle(int step);
    void performReplacement(ObjectPlacedInLevel& objectPlacedInLevel) const;
    void performReplacementIfSelected();
    void refreshColorFieldVisibilityIfSelected();
    void refreshColorPickerHidden();
    void onFloatValueChangedFromAnimation(const std::string& fieldName);

    Ref<ObjectPlacedInLevel> _objectPlacedInLevel;
    std::vector<DropdownOptionData> _optionsWithSprites;
    Look _applied;
};

} // namespace tarnwick
