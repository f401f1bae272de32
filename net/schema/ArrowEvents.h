#pragma once
#include "engine/session/Event.h"

namespace tarnwick
{

// The life of an arrow. Every peer computes its flight from the start that stands here.

/// A robot draws its bow.
class CreateAndDrawArrowEvent final : public GlobalEvent<CreateAndDrawArrowEvent, 14, RaisedBy::Server>
{
public:
    Int ArrowID{this, "ArrowID"};
    Id OwnerCharacter{this, "OwnerCharacter"};
};

/// A robot lets its arrow go.
class FireArrowEvent final : public GlobalEvent<FireArrowEvent, 15, RaisedBy::Server>
{
public:
    Float ArrowID{this, "ArrowID"}; ///< a float here: compare it with the id turned into one
    Id OwnerID{this, "OwnerID"};
    Vector StartPosition{this, "StartPosition"};
    Vector StartFlyDirection{this, "StartFlyDirection"};
    Int StartServerFrame{this, "StartServerFrame"}; ///< when the flight starts
    Float StartRotationZ{this, "StartRotationZ"};
};

/// An arrow broke on armour.
class DestroyArrowEvent final : public GlobalEvent<DestroyArrowEvent, 16, RaisedBy::Server>
{
public:
    Vector CollisionPosition{this, "CollisionPosition"};
    Int ArrowID{this, "ArrowID"};
};

/// A drawn arrow is put away.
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
    Int NewFireType{this, "NewFireType"}; ///< 0 when it no longer burns
    Float RotationZ{this, "RotationZ"};
    Id DeflectingCharacter{this, "DeflectingCharacter"}; ///< none for a field
};

} // namespace tarnwick
