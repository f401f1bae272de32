#pragma once
#include "engine/session/Event.h"

namespace tarnwick
{

// The events of an arrow's life. Every peer computes its flight from the start given here.

/// A robot draws its bow.
class CreateAndDrawArrowEvent final : public GlobalEvent<CreateAndDrawArrowEvent, 14, RaisedBy::Server>
{
public:
    Int ArrowID{this, "ArrowID"};
    Id OwnerCharacter{this, "OwnerCharacter"};
};

/// A robot shoots its arrow.
class FireArrowEvent final : public GlobalEvent<FireArrowEvent, 15, RaisedBy::Server>
{
public:
    Float ArrowID{this, "ArrowID"}; ///< a float by design: convert the arrow's id before you compare them
    Id OwnerID{this, "OwnerID"};
    Vector StartPosition{this, "StartPosition"};
    Vector StartFlyDirection{this, "StartFlyDirection"};
    Int StartServerFrame{this, "StartServerFrame"}; ///< the tick in which the flight starts
    Float StartRotationZ{this, "StartRotationZ"};
};

/// An arrow broke on armour.
class DestroyArrowEvent final : public GlobalEvent<DestroyArrowEvent, 16, RaisedBy::Server>
{
public:
    Vector CollisionPosition{this, "CollisionPosition"};
    Int ArrowID{this, "ArrowID"};
};

/// A robot puts its drawn arrow away.
class CancelArrowDrawEvent final : public GlobalEvent<CancelArrowDrawEvent, 17, RaisedBy::Server>
{
public:
    Id PlayerID{this, "PlayerID"};
};

/// A shield or force field sends an arrow back.
class DeflectedArrowEvent final : public GlobalEvent<DeflectedArrowEvent, 18, RaisedBy::Server>
{
public:
    Int ArrowID{this, "ArrowID"};
    Vector StartPosition{this, "StartPosition"};
    Vector FlyDirection{this, "FlyDirection"};
    Int ServerFrame{this, "ServerFrame"};
    Int NewFireType{this, "NewFireType"}; ///< 0 if it no longer burns
    Float RotationZ{this, "RotationZ"};
    Id DeflectingCharacter{this, "DeflectingCharacter"}; ///< not set for a force field
};

} // namespace tarnwick
