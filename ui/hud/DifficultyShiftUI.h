#pragma once
#include "core/settings/DifficultyTier.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Image;
class Label;

/// The banner that announces a tier of an endless run, once. It goes by itself.
class DifficultyShiftUI : public GamePanel
{
public:
    Ref<Image> DifficultyImage, BgGlow;
    Ref<Label> DifficultyLabel;
    /// Seconds until its horn.
    float SoundDelay = 0;

    static void Describe(TypeOf<DifficultyShiftUI>& type);

    /// "EndlessDifficultyShiftPresented" follows, unless that tier was the last one shown.
    void ShowDifficultyShift();
    /// For a new run.
    void Reset();
    void OnAnimationFinished() { Hide(); }

private:
    DifficultyTier _lastTierShown = DifficultyTier::None;
};

} // namespace tarnwick
