#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

class ControllerActionGlyph;
class Label;
class Rectangle;
class UpgradeDescription;
class UpgradeUIIcon;

/// Describes the upgrade under the pointer, and says what prevents buying it.
class UpgradeUITooltip : public Component
{
public:
    Ref<Label> TitleLabel, DescriptionLabel;
    /// Beside the title.
    Ref<ControllerActionGlyph> KeyGlyph;
    /// Offset from the icon. If there is no room on that side of the screen, the tooltip moves to the other.
    Vector2 AnchoredOffset;
    float DelayBeforeHide = 0;
    /// Instructions for buying.
    Ref<Object> UpgradeInstruction, ControllerUpgradeInstruction;
    Ref<Object> LockedByChallengePanel;
    Ref<Label> LockedByChallengeLabel;

    static void Describe(TypeOf<UpgradeUITooltip>& type);

    void Show(UpgradeUIIcon& upgradeUIIcon);
    void Show(const Rectangle& iconTransform, const UpgradeDescription& upgradeDescription);
    void Hide() { Self().SetActive(false); }
    void HideWithDelay();
    bool IsShowing(const UpgradeDescription& upgradeDescription) const;

    void OnFrame() override;

private:
    void refreshInstruction();
    void placeBeside(const Rectangle& icon);

    Ref<const UpgradeDescription> _shown;
    double _timeToHide = -1;
};

} // namespace tarnwick
