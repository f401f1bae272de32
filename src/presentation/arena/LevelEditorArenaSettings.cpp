/*
 * Connects the arena settings stored in a level with the ArenaCustomizationManager. Describe
 * offers the values to the editor, and two of them have lists of options. When the object starts,
 * it hands itself to the manager and adds listeners that ask the manager for a refresh when a
 * value is edited or animated. When it is destroyed, it tells the manager so.
 */
#include "presentation/arena/LevelEditorArenaSettings.h"
#include "editor/LevelEditorScreenshotManager.h"
#include "flow/GameModeManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "presentation/arena/ArenaCustomizationManager.h"

namespace tarnwick
{

void LevelEditorArenaSettings::Describe(TypeOf<LevelEditorArenaSettings>& type)
{
    type.Field("ArenaStyle", &LevelEditorArenaSettings::ArenaStyle).IncludeInLevelEditor();
    type.Field("BannerStyle", &LevelEditorArenaSettings::BannerStyle).IncludeInLevelEditor();
    type.Field("FloorColor", &LevelEditorArenaSettings::FloorColor).IncludeInLevelEditor();
    type.Field("FloorMetallic", &LevelEditorArenaSettings::FloorMetallic)
        .IncludeInLevelEditor({.MinValue = 0, .MaxValue = 1, .CanBeAnimated = true});
    type.Field("FloorSmoothness", &LevelEditorArenaSettings::FloorSmoothness)
        .IncludeInLevelEditor({.MinValue = 0, .MaxValue = 1, .CanBeAnimated = true});
    type.Field("HighlightColor", &LevelEditorArenaSettings::HighlightColor).IncludeInLevelEditor();
    type.Field("HighlightEmission", &LevelEditorArenaSettings::HighlightEmission)
        .IncludeInLevelEditor({.MinValue = 0, .MaxValue = 10, .CanBeAnimated = true});
    type.Field("LightsColor", &LevelEditorArenaSettings::LightsColor).IncludeInLevelEditor();
    type.Field("LightsEmission", &LevelEditorArenaSettings::LightsEmission)
        .IncludeInLevelEditor({.MinValue = 0, .MaxValue = 10, .CanBeAnimated = true});
    type.Field("SimpleLowerArena", &LevelEditorArenaSettings::SimpleLowerArena).IncludeInLevelEditor();
    type.Field("SimpleUpperArena", &LevelEditorArenaSettings::SimpleUpperArena).IncludeInLevelEditor();
    type.Field("HideUpperAudience", &LevelEditorArenaSettings::HideUpperAudience).IncludeInLevelEditor();
    type.Field("HideMiddleAudience", &LevelEditorArenaSettings::HideMiddleAudience).IncludeInLevelEditor();
    type.Field("HideLowerAudience", &LevelEditorArenaSettings::HideLowerAudience).IncludeInLevelEditor();
}

bool LevelEditorArenaSettings::HasDropDownForValue(const std::string& fieldName)
{
    // Keep these names in step with GetDropdownOptions: a name accepted here but missing there
    // makes it throw.
    return fieldName == "ArenaStyle" || fieldName == "BannerStyle";
}

std::vector<DropdownOptionData> LevelEditorArenaSettings::GetDropdownOptions(const std::string& fieldName)
{
    if (fieldName == "ArenaStyle")
        return {{.Text = "Dark", .IntValue = 0}, {.Text = "Light", .IntValue = 1}};
    if (fieldName == "BannerStyle")
        return {{.Text = "Logo", .IntValue = 0},
                {.Text = "Sword", .IntValue = 1},
                {.Text = "Symbols", .IntValue = 2},
                {.Text = "None", .IntValue = 3}};
    throw std::logic_error("Unsupported fieldName: " + fieldName);
}

void LevelEditorArenaSettings::OnStarted()
{
    ArenaCustomizationManager* looks = ArenaCustomizationManager::Instance();
    ObjectPlacedInLevel* placed = Find<ObjectPlacedInLevel>();
    // Without a manager or a placed object there is nothing to connect, so no listener is added.
    if (!looks || !placed)
        return;
    looks->OnArenaSettingsLoaded(*this);
    if (GameModeManager::IsInLevelEditor())
    {
        // The listener holds the manager rather than this component, and an edit asks for a
        // refresh at once.
        placed->AddValueChangedListener(ObjectPlacedInLevel::FieldListener(*looks, [looks](const std::string&)
                                                                           { looks->RefreshArenaAppearance(true); }));
        placed->MakeObjectUnDeletable();
        looks->RefreshArenaAppearance(true);
    }
    // Unlike the edit listener, this one is added in play too. Animated values such as
    // FloorMetallic ask for their refresh in the next frame. If screenshots are being taken at the
    // start, the listener is left out.
    if (!LevelEditorScreenshotManager::IsTakingScreenshots())
        placed->AddFloatValueAnimationChangedListener(ObjectPlacedInLevel::FieldListener(
            *looks, [looks](const std::string&) { looks->RefreshArenaAppearanceNextFrame(false); }));
}

// Also runs for settings that left OnStarted early, so the manager can be told about settings it
// was never given.
void LevelEditorArenaSettings::OnDestroyed()
{
    if (ArenaCustomizationManager* looks = ArenaCustomizationManager::Instance())
        looks->OnArenaSettingsDestroyed(*this);
}

} // namespace tarnwick
