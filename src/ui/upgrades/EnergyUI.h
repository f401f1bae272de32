#pragma once
#include "core/input/TweenHash.h"
#include "core/util/PooledTemplate.h"
#include "engine/base/Colour.h"

namespace tarnwick
{

class Character;
class Image;
class Label;
class Rectangle;

/// The energy bar, with a segment for each unit that the player's robot can hold, and a line of text that says why an
/// action did not work.
class EnergyUI : public Component
{
public:
    float WidthPerEnergy = 20;
    Ref<Image> FillImage, FillBGImage;
    /// A strip with an image, as wide as the current energy.
    Ref<Rectangle> GlowFill;
    Ref<Rectangle> DividerTemplate;
    /// Flashes. It needs the states "Consume" and "InsufficientAmount".
    PooledTemplate ConsumeGlowHolderTemplate;
    Ref<Object> DividerContainer;
    Ref<Label> InsufficientEnergyText;
    /// `ActiveScale` is used while the bow or the jetpack is in use.
    float ActiveScale = 1, InactiveScale = 1;
    TweenHash ScaleUpHash, ScaleDownHash;
    float InsufficientLabelDuration = 0;
    // Shown while there is too little energy to jump, if jumping costs energy.
    Ref<Object> CantJumpIcon;
    TweenHash CantJumpShowHash;
    Colour CantJumpStartColor, BarFillCantJumpColor, GlowCantJumpColor;

    static void Describe(TypeOf<EnergyUI>& type);

    void Show();
    void Hide() { Self().SetActive(false); }
    /// Briefly shows why an action did not work. `text` must be translated already.
    void SetErrorLabelVisible(const std::string& text);

    void OnCreated() override;
    void OnFrame() override;

private:
    void setupUI();
    void showGlow(const std::string& animationName);
    void refreshSize();
    void refreshFading();
    void refreshJumpWarning(float energy);
    void onCharacterAdded(Character* character);
    void onInsufficientEnergyAttempt(float amount);
    void onConsciousnessTransferStarted();

    double _timeToHideInsufficientEnergyLabel = 0;
    float _lastAmount = 0;
    Colour _barFillOriginalColor, _glowOriginalColor;
    int _lastRenderedMaxEnergy = 0;
    double _lastShowGlow = 0;
    bool _isOfUse = false;
};

} // namespace tarnwick
