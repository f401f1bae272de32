#pragma once
#include "engine/animation/Ease.h"
#include "engine/world/App.h"

namespace tarnwick
{

class BlockUserButton;
class Button;
class CanvasGroup;
class Label;
class LayoutSize;
class PlatformIcon;
enum class LoginIdentityProvider;

/// A row for another player in the match. Buttons to block or report that player slide out when the row is opened.
class BlockListMultiplayerEntryUI : public Component
{
public:
    Ref<Label> DisplayNameText;
    Ref<Button> OptionsButton, ReportButton;
    /// Mutes the player's voice. Shown only on platforms with voice chat.
    Ref<Object> MuteButton;
    Ref<tarnwick::PlatformIcon> PlatformIcon;
    Ref<BlockUserButton> BlockButton;
    Ref<CanvasGroup> BlockReportCanvasGroup;
    /// Its preferred width sets how much of MaskSliderButtonContainer is visible.
    Ref<LayoutSize> MaskSliderPanel;
    Ref<Object> MaskSliderButtonContainer;
    float MaskSliderButtonWidth = 0, MaskSliderButtonSpacing = 0;
    Ease SliderAnimationCurve = Ease::Linear;
    /// Fraction of the whole distance that it slides in 1/60 second.
    float SliderStep = 0.1f;
    /// Called at the end of showing or hiding the options.
    Signal<BlockListMultiplayerEntryUI&, bool> OnOptionsVisibilityChanged;

    static void Describe(TypeOf<BlockListMultiplayerEntryUI>& type);

    void Initialize(const std::string& displayName, const std::string& playfabId, LoginIdentityProvider platformId);
    /// Hides the row and clears its player, so that it can be reused.
    void Reset();
    const std::string& PlayfabId() const { return _playfabId; }
    void ShowOptions();
    void HideOptions();

    void OnCreated() override;

private:
    void toggleOptions() { _optionsVisible ? HideOptions() : ShowOptions(); }
    void report();
    void setOptionsShown(bool shown);
    void slideTo(float target);
    Routine slide(float target);
    void setSliderPosition(float t);

    std::string _displayName, _playfabId;
    float _currentT = 0;
    bool _optionsVisible = false;
    Running _slide;
};

} // namespace tarnwick
