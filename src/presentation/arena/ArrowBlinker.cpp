/*
 * Moves a light along a row of arrows by swapping their materials in timed steps.
 */
#include "presentation/arena/ArrowBlinker.h"

namespace tarnwick
{

void GroundArrow::Describe(TypeOf<GroundArrow>& type)
{
    type.Field("ActiveMaterial", &GroundArrow::ActiveMaterial);
    type.Field("NotActiveMaterial", &GroundArrow::NotActiveMaterial);
    type.Field("ArrowRenderer", &GroundArrow::ArrowRenderer);
}

void ArrowBlinker::Describe(TypeOf<ArrowBlinker>& type)
{
    // OnFrame divides by this number, so it must not be 0.
    type.Field("NumNotActiveBetweenActives", &ArrowBlinker::NumNotActiveBetweenActives).AtLeast(1);
    type.Field("TimeToGlowChange", &ArrowBlinker::TimeToGlowChange);
    type.Field("Arrows", &ArrowBlinker::Arrows);
}

void ArrowBlinker::OnFrame()
{
    if (Time().Now <= _timeToChangeGlow)
        return;
    _timeToChangeGlow = Time().Now + TimeToGlowChange;
    int place = _glowOffset++;
    // In a row of three with the number at 3, offset 1 lights the third arrow, offset 2 the second
    // and offset 3 the first.
    for (const Ref<GroundArrow>& arrow : Arrows)
    {
        if (arrow)
            arrow->SetActiveMaterial(place % NumNotActiveBetweenActives == 0);
        ++place;
    }
}

} // namespace tarnwick
