#pragma once
#include "engine/ui/Graphic.h"
#include "engine/ui/PointerReceiver.h"

namespace tarnwick
{

class LevelEditorAnimationTimeline;

/// The scale of a timeline. As the header, it shows seconds and frames, and a press on it scrubs. Behind the keyframes,
/// it continues the lines, and a press starts a box selection.
class TimelineRuler final : public Graphic, public PointerReceiver
{
public:
    Ref<LevelEditorAnimationTimeline> Timeline;
    bool IsHeader = false;
    Colour LineTint = Colour::White(), FrameLineTint = Colour::White(), LabelTint = Colour::White();
    /// Seconds between labels, in ascending order. The smallest step that keeps the minimum distance between labels is
    /// used.
    std::vector<float> HeaderSecondIncrements{1};
    float HeaderLabelMinDistance = 60;
    /// If frames are closer together than a tenth of this, there is only one line for every 10 frames, for every 100,
    /// and so on.
    float HeaderBGPixelsPerFrame = 50;

    static void Describe(TypeOf<TimelineRuler>& type);

    /// "1m 30s", for example. Empty for 0.
    static std::string GetLabelText(double seconds);
    float GetSecondsBetweenLabels(float pixelsPerSecond) const;
    int GetFramesBetweenLines(float pixelsPerSecond) const;

    void Draw(Painter& painter, const Rect& area) override;
    void OnPointerDown(const PointerEvent& event) override;
};

} // namespace tarnwick
