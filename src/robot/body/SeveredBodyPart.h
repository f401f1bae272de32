#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

class MechBodyPart;

/// A piece that has come off a robot and moves by itself. It is removed when it has fallen far below the level.
class SeveredBodyPart : public Component
{
public:
    /// The part at the top of the piece. Others can be attached to it.
    Ref<MechBodyPart> RootBodyPart;

    /// Returns it to its pool, or destroys it if it has none.
    void Remove();

    void OnFrame() override;
};

} // namespace tarnwick
