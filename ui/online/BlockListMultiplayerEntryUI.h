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

/// Another player of the match, and what can be done about him: that slides out of his row when it is asked for.
class BlockListMultiplayerEntryUI : public Component
{
public:
    Ref<Label> DisplayNameText;
    Ref<Button> OptionsButton, ReportButton;
    /// For voices, where there are any.
    Ref<Object> MuteButton;
    Ref<tarnwick::PlatformIcon> PlatformIcon;
    Ref<BlockUserButton> BlockButton;
    Ref<CanvasGroup> BlockReportCanvasGroup;
    /// Its preferred width shows so much of what lies below MaskSliderButtonContainer.
    Ref<LayoutSize> MaskSliderPanel;
    Ref<Object> MaskSliderButtonContainer;
    float MaskSliderButtonWidth = 0, MaskSliderButtonSpacing = 0;
    Ease SliderAnimationCurve = Ease::Linear;
    /// Of the whole way, in a sixtieth of a second.
    float SliderStep = 0.1f;
    /// Told last, whichever way.
    Signal<BlockListMultiplayerEntryUI&, bool> OnOptionsVisibilityChanged;

    static void Describe(TypeOf<BlockListMultiplayerEntryUI>& type);

    void Initialize(const std::string& displayName, const std::string& playfabId, LoginIdentityProvider platformId);
    /// Nobody's for now, and not to be seen.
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
