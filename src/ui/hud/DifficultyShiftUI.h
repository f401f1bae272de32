#pragma once
#include "core/settings/DifficultyTier.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Image;
class Label;

/// The banner that announces a new tier of an endless run, once per tier. It disappears on its own.
class DifficultyShiftUI : public GamePanel
{
public:
    Ref<Image> DifficultyImage, BgGlow;
    Ref<Label> DifficultyLabel;
    /// Seconds until the horn sounds.
    float SoundDelay = 0;

    static void Describe(TypeOf<DifficultyShiftUI>& type);

    /// Sends "EndlessDifficultyShiftPresented", unless this tier was the last one shown.
    void ShowDifficultyShift();
    /// Call this when a new run starts.
    void Reset();
    void OnAnimationFinished() { Hide(); }

private:
    DifficultyTier _lastTierShown = DifficultyTier::None;
};

} // namespace tarnwick
