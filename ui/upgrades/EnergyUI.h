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

/// The energy bar: a segment for each unit that the player's robot holds, and a line that says why something did not
/// work.
class EnergyUI : public Component
{
public:
    float WidthPerEnergy = 20;
    Ref<Image> FillImage, FillBGImage;
    /// A strip with an image, as wide as the energy.
    Ref<Rectangle> GlowFill;
    Ref<Rectangle> DividerTemplate;
    /// Flashes, with the states "Consume" and "InsufficientAmount".
    PooledTemplate ConsumeGlowHolderTemplate;
    Ref<Object> DividerContainer;
    Ref<Label> InsufficientEnergyText;
    /// While bow or jetpack are in use, and otherwise.
    float ActiveScale = 1, InactiveScale = 1;
    TweenHash ScaleUpHash, ScaleDownHash;
    float InsufficientLabelDuration = 0;
    // While there is too little for a jump, where that costs any.
    Ref<Object> CantJumpIcon;
    TweenHash CantJumpShowHash;
    Colour CantJumpStartColor, BarFillCantJumpColor, GlowCantJumpColor;

    static void Describe(TypeOf<EnergyUI>& type);

    void Show();
    void Hide() { Self().SetActive(false); }
    /// Shows for a moment why something did not work; the text is translated.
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
