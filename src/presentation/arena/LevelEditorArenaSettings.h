#pragma once
#include "engine/world/App.h"
#include "level/objects/InspectorInterfaces.h"

namespace tarnwick
{

/// Placed in a level to set how the stadium looks during that level.
class LevelEditorArenaSettings : public Component, public IDropdownOptions
{
public:
    /// Dark or light.
    int ArenaStyle = 0;
    /// Logo, sword, symbols or none.
    int BannerStyle = 0;
    Colour FloorColor;
    float FloorMetallic = 0, FloorSmoothness = 0;
    /// Colour of the light strips in the arena and in the rooms below.
    Colour HighlightColor;
    float HighlightEmission = 0;
    /// Colour of the floodlights.
    Colour LightsColor;
    float LightsEmission = 0;
    /// The wall without its buttresses, and the stands without their roof.
    bool SimpleLowerArena = false, SimpleUpperArena = false;
    bool HideUpperAudience = false, HideMiddleAudience = false, HideLowerAudience = false;

    static void Describe(TypeOf<LevelEditorArenaSettings>& type);

    /// Throws if the field has no list of options.
    std::vector<DropdownOptionData> GetDropdownOptions(const std::string& fieldName) override;
    bool ShouldShowDropdownOptions(const std::string& fieldName) override { return HasDropDownForValue(fieldName); }
    bool HasDropDownForValue(const std::string& fieldName) override;

    void OnStarted() override;
    void OnDestroyed() override;
};

} // namespace tarnwick
