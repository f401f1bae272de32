#pragma once
#include "ui/match/EmoteSelectionUIItem.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Dropdown;
class Rectangle;
class Slider;

/// Lets the player choose which emotes are on his wheel, where, and in which voice his robots speak. A click on a place
/// of the wheel opens the library of all others; one on another place exchanges the two.
class EmoteSettingsUI : public GamePanel
{
public:
    /// Gives way to the library.
    Ref<Object> MainContainer;
    /// The library. Only its name is that of the wheel's panel.
    Ref<Object> EmoteSelectionUI;
    /// Of one EmoteSelectionUIItem each.
    Ref<Object> ActiveEmoteIconTemplate, InactiveEmoteIconTemplate;
    Ref<Rectangle> ActiveEmoteContainer, InactiveEmotesContainer;
    float ActiveIconRadius = 0;
    float ActiveEmoteScale = 1;
    /// As on the wheel.
    float RotationOffsetDeg = 0;
    Ref<Dropdown> VoiceDropdown;
    Ref<Slider> PitchAdjustmentSlider;

    static void Describe(TypeOf<EmoteSettingsUI>& type);

    void Show();
    /// A match that is being played hears of the new voice.
    void Hide() override;
    /// First from the library of emotes.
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
