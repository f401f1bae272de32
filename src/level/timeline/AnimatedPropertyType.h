#pragma once

namespace tarnwick
{

/// The property that a track of a level's animation drives. Stored as a number.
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
