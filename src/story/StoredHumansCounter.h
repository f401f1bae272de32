#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class Label;

/// The wall in the emperor's ship that shows how many people he has stored. When they go home, an animation of the
/// level makes it count down.
class StoredHumansCounter : public Component
{
public:
    int Total = 0;
    /// The fraction of them that is still there, from 0 to 1.
    float Share = 1;
    Ref<Label> Number;

    static void Describe(TypeOf<StoredHumansCounter>& type);
    void OnStarted() override { show(); }
    void OnFrame() override { show(); }

private:
    void show();

    int _shown = -1;
};

} // namespace tarnwick
