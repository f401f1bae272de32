#pragma once
#include "ui/match/EmoteSelectionUIItem.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Dropdown;
class Rectangle;
class Slider;

/// Lets players choose the emotes on their wheel, the order of them, and the voice of their robots. Clicking an emote
/// on the wheel opens the library of all others. Clicking a second emote on the wheel swaps the two.
class EmoteSettingsUI : public GamePanel
{
public:
    /// Hidden while the library is open.
    Ref<Object> MainContainer;
    /// The library. It only shares its name with the panel of the wheel.
    Ref<Object> EmoteSelectionUI;
    /// Each has an EmoteSelectionUIItem.
    Ref<Object> ActiveEmoteIconTemplate, InactiveEmoteIconTemplate;
    Ref<Rectangle> ActiveEmoteContainer, InactiveEmotesContainer;
    float ActiveIconRadius = 0;
    float ActiveEmoteScale = 1;
    /// The same as in the wheel's panel.
    float RotationOffsetDeg = 0;
    Ref<Dropdown> VoiceDropdown;
    Ref<Slider> PitchAdjustmentSlider;

    static void Describe(TypeOf<EmoteSettingsUI>& type);

    void Show();
    /// Also sends the new voice to the match that is being played.
    void Hide() override;
    /// The first step back closes the library of emotes.
    bool StepBack(const BackPress& press) override;
    bool IsEmoteLibraryOpen() const { return EmoteSelectionUI && EmoteSelectionUI->IsActive(); }
    void HideEmoteLibraryUI();

    void OnActiveEmoteButtonClicked(EmoteSelectionUIItem& activeIcon);
    void OnLibraryEmoteButtonClicked(EmoteSelectionUIItem& libraryIcon);
    void OnCancelSelectEmoteClicked();
    void OnVoiceDropdownChanged();
    void OnPitchAdjustmentSliderUpdated();

private:
    void fillIcons();
    void fillVoices();
    void focusOnWheel() const;
    void endSelection();
    void tryPlayPreview();

    Ref<EmoteSelectionUIItem> _selectedActiveEmoteIcon;
    std::vector<Ref<EmoteSelectionUIItem>> _activeIcons, _libraryIcons;
    double _lastPreviewSoundPlayedTime = 0;
};

} // namespace tarnwick
