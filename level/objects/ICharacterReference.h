#pragma once

namespace tarnwick
{

class Character;
class FirstPersonMover;

/// A component of a placed object that stands for a robot. Both answers may be none.
class ICharacterReference
{
public:
    virtual ~ICharacterReference() = default;
    virtual Character* GetCharacter() = 0;
    virtual FirstPersonMover* GetFirstPersonMover() = 0;
};

} // namespace tarnwick
