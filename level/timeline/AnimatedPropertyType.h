#pragma once

namespace tarnwick
{

/// What a track of a level's animation drives. Stored by number.
enum class AnimatedPropertyType : int
{
    None,
    Position,
    Rotation,
    Scale,
    PlayUpperAnimation,
    PlayLegsAnimation,
    CallMethod,
    Speak,
    PlaySpeechSentence,
    FloatValue,
    PlaySound,
    Folder,
    BoolValue,
    ChildRotation
};

} // namespace tarnwick
