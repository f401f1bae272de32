#pragma once

namespace tarnwick
{

class Character;
class FirstPersonMover;

/// A component of a placed object that refers to a robot. Both functions may return null.
class ICharacterReference
{
public:
    virtual ~ICharacterReference() = default;
    virtual Character* GetCharacter() = 0;
    virtual FirstPersonMover* GetFirstPersonMover() = 0;
};

} // namespace tarnwick
