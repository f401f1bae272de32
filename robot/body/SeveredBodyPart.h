#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

class MechBodyPart;

/// A piece that has come off a robot and moves by itself. Far below the level it goes back to its pool.
class SeveredBodyPart : public Component
{
public:
    /// The one at the top of the piece; others may hang on it.
    Ref<MechBodyPart> RootBodyPart;

    /// Back to its pool, or gone when it has none.
    void Remove();

    void OnFrame() override;
};

} // namespace tarnwick
