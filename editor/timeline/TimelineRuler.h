#pragma once
#include "engine/ui/Graphic.h"
#include "engine/ui/PointerReceiver.h"

namespace tarnwick
{

class LevelEditorAnimationTimeline;

/// The seconds and frames of a timeline. As its header it says which they are, and scrubs while it is pressed; behind
/// the keyframes it goes on with the lines, and a press begins a box.
class TimelineRuler final : public Graphic, public PointerReceiver
{
public:
    Ref<LevelEditorAnimationTimeline> Timeline;
    bool IsHeader = false;
    Colour LineTint = Colour::White(), FrameLineTint = Colour::White(), LabelTint = Colour::White();
    /// In seconds, the shortest first: labels stand as close as the least distance between them allows.
    std::vector<float> HeaderSecondIncrements{1};
    float HeaderLabelMinDistance = 60;
    /// Lines closer than a tenth of that stand for ten frames each, or a hundred, and so on.
    float HeaderBGPixelsPerFrame = 50;

    static void Describe(TypeOf<TimelineRuler>& type);

    /// "1m 30s"; nothing for 0.
    static std::string GetLabelText(double seconds);
    float GetSecondsBetweenLabels(float pixelsPerSecond) const;
    int GetFramesBetweenLines(float pixelsPerSecond) const;

    void Draw(Painter& painter, const Rect& area) override;
    void OnPointerDown(const PointerEvent& event) override;
};

} // namespace tarnwick
