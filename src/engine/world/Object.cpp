/*
 * Keeps the tree of objects and their poses. Setters store local values: aboutToMove first notes
 * the old pose for blending, then moved marks the world matrices below as stale and tells the
 * followers, until computeWorld rebuilds them. Drawn blends the noted pose with the current one
 * between ticks. Changes of parent, activity and components are handed to World, whose queues also
 * take what Destroy dooms.
 */
#include "engine/world/App.h"

namespace tarnwick
{

namespace
{
/// A longer movement in one tick is a jump and is not smoothed.
constexpr float longestBlend = 10;
} // namespace

Object::Object(std::string name) : Name(std::move(name)) {}
Object::~Object() = default;

void Object::SetLayer(int layer)
{
    // The mask keeps the layer in 0..31, so 33 becomes 1.
    _layer = static_cast<int8_t>(layer & 31);
    // Followers hear of a new layer through OnPoseChanged, as they do of a move.
    tellFollowers();
}

void Object::SetLayerBelow(int layer)
{
    Walk(
        [&](Object& object)
        {
            object.SetLayer(layer);
            return true;
        });
}

// An object missing from the list, such as a child after DestroyChildren, gets the number of
// siblings as its index.
int Object::SiblingIndex() const
{
    std::span<Object* const> siblings = _parent ? _parent->Children() : App::Current().World.Roots();
    return static_cast<int>(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void Object::SetSiblingIndex(int index)
{
    std::vector<Object*>& siblings = _parent ? _parent->_children : App::Current().World._roots;
    auto old = std::find(siblings.begin(), siblings.end(), this);
    if (old == siblings.end())
        return;
    siblings.erase(old);
    // Clamped after the removal: of four siblings three remain, so an index of 9 becomes 3, the
    // end.
    size_t place = std::min(siblings.size(), static_cast<size_t>(std::max(index, 0)));
    siblings.insert(siblings.begin() + static_cast<ptrdiff_t>(place), this);
    if (_parent)
        ++_parent->_childrenStamp;
}

void Object::PutBefore(const Object& sibling)
{
    // Both objects must have the same parent, since their indices are compared. Taking this object
    // out shifts those behind it: in A, B, C, putting A before C turns index 2 into 1 and gives B,
    // A, C.
    int index = sibling.SiblingIndex();
    SetSiblingIndex(SiblingIndex() < index ? index - 1 : index);
}

// An object counts as below itself, so SetParent also refuses to make it its own parent.
bool Object::IsBelow(const Object& ancestor) const
{
    for (const Object* object = this; object; object = object->_parent)
        if (object == &ancestor)
            return true;
    return false;
}

Object& Object::Root()
{
    Object* root = this;
    while (root->_parent)
        root = root->_parent;
    return *root;
}

// Zero or negative steps return the object itself; going past the root returns null.
Found<Object> Object::Ancestor(int steps)
{
    Object* above = this;
    for (; above && steps > 0; --steps)
        above = above->_parent;
    return above;
}

Found<Object> Object::ChildNamed(std::string_view path) const
{
    size_t slash = path.find('/');
    std::string_view name = path.substr(0, slash);
    for (Object* child : _children)
        if (child->Name == name)
        {
            if (slash == std::string_view::npos)
                return child;
            // If this branch lacks the rest of the path, later children with the same name are
            // still tried.
            if (Object* found = child->ChildNamed(path.substr(slash + 1)))
                return found;
        }
    return {};
}

// Searches depth first, beginning with this object, so a deep match under the first child wins
// over the second child.
Found<Object> Object::FindNamed(std::string_view name)
{
    if (Name == name)
        return this;
    for (Object* child : _children)
        if (Object* found = child->FindNamed(name))
            return found;
    return {};
}

std::string Object::Path() const { return _parent ? _parent->Path() + "/" + Name : Name; }

void Object::detach()
{
    if (_parent)
    {
        // Whoever destroys a level removes the first child each time.
        std::vector<Object*>& siblings = _parent->_children;
        // The object may be absent: DestroyChildren empties the list but leaves the parent
        // pointers.
        if (const auto own = std::ranges::find(siblings, this); own != siblings.end())
            siblings.erase(own);
        ++_parent->_childrenStamp;
    }
    else if (_listedAsRoot)
        App::Current().World.removeRoot(*this);
}

void Object::SetParent(Object* parent, Keep keep)
{
    // A destroyed object would leave a dangling pointer in its new parent's list when its memory is freed.
    if (!IsAlive() || (parent == _parent && (parent || _listedAsRoot)))
        return;
    World& world = App::Current().World;
    if (parent)
        World::mustLive(*parent);
    if (parent && parent->IsBelow(*this))
    {
        TheLog().Error("'" + Name + "' cannot become a child of its own descendant");
        return;
    }
    // Read before detaching, because afterwards these would be computed through the new parent.
    Vector3 position = Position(), scale = WorldScale();
    Quaternion rotation = Rotation();
    detach();
    _parent = parent;
    if (parent)
    {
        parent->_children.push_back(this);
        ++parent->_childrenStamp;
    }
    else if (!_ofTemplate)
        world.addRoot(*this);
    // Must come before SetPose: within a step, aboutToMove then finds this tick already noted and
    // leaves the jump mark in place.
    jumped();
    moved();
    if (keep == Keep::WorldPose)
    {
        SetPose(position, rotation);
        // With a local scale of one, WorldScale gives just what the ancestors contribute. A former
        // scale of 6 below a parent of 2 then becomes 3; an outer scale of 0 cannot be divided by
        // and leaves the value as it is.
        SetLocalScale(Vector3::One());
        Vector3 above = WorldScale();
        auto part = [](float whole, float outer) { return outer == 0 ? whole : whole / outer; };
        SetLocalScale({part(scale.X, above.X), part(scale.Y, above.Y), part(scale.Z, above.Z)});
    }
    Walk(
        [](Object& object)
        {
            for (PoseFollower *follower = object._followers, *next; follower; follower = next)
            {
                next = follower->_next;
                follower->OnParentChanged();
            }
            return true;
        });
    if (parent && parent->_ofTemplate != _ofTemplate)
        Walk(
            [&](Object& object)
            {
                object._ofTemplate = parent->_ofTemplate;
                return true;
            });
    world.spreadActivity(*this, parent ? parent->_active : true);
    Object* self = this;
    world.refresh({&self, 1});
}

void Object::SetActive(bool active)
{
    if (_activeSelf == active)
        return;
    // Stored even for templates and destroyed objects; only the spreading to World is skipped for
    // them.
    _activeSelf = active;
    if (_ofTemplate || !IsAlive())
        return;
    World& world = App::Current().World;
    // Otherwise an object that is moved and switched on in the same step could be drawn sliding
    // from its old place.
    if (active)
        jumped();
    world.spreadActivity(*this, _parent ? _parent->_active : true);
    Object* self = this;
    world.refresh({&self, 1});
}

// --- Pose ---

void Object::aboutToMove(const Vector3& position, const Quaternion& rotation)
{
    App* app = App::CurrentIfAny();
    if (!app || _ofTemplate)
        return;
    if (!app->Time.InStep)
    {
        // A pose that is set outside a tick is drawn as it is. If only the rotation changes, the position is still
        // interpolated, since a player's view turns in every frame.
        if (_before && position != _position)
            _before->Tick = 0;
        else if (_before)
            _before->Rotation = rotation;
        return;
    }
    if (!_before)
        _before = std::make_unique<TickPose>();
    // Only the first change in a tick is noted, so moves from 0 to 1 and from 1 to 2 are blended
    // as one from 0 to 2.
    if (_before->Tick != app->Time.TickCount)
        *_before = {_position, _rotation, app->Time.TickCount};
}

void Object::jumped()
{
    const App* app = App::CurrentIfAny();
    if (!app || !app->Time.InStep || _ofTemplate)
    {
        if (_before)
            _before->Tick = 0;
        return;
    }
    if (!_before)
        _before = std::make_unique<TickPose>();
    *_before = {_position, _rotation, app->Time.TickCount, true};
}

void Object::moved()
{
    // If nobody has read the pose since the last change, the followers of this object and of all below it already know.
    if (!_worldIsRight)
        return;
    // Marked before the followers are told, so that one reading the pose in OnPoseChanged does not
    // get the old matrix.
    _worldIsRight = false;
    tellFollowers();
    for (Object* child : _children)
        child->moved();
}

void Object::tellFollowers()
{
    // The stamp also makes the matrix cached by Drawn out of date.
    ++_poseStamp;
    for (PoseFollower *follower = _followers, *next; follower; follower = next)
    {
        // Read before the call, because the follower may remove itself during it, which clears its
        // link.
        next = follower->_next;
        follower->OnPoseChanged();
    }
}

// The list is linked through the followers themselves, so a follower can be in one list at a time
// and must leave it before its memory is freed. The latest is told first.
void Object::Follow(PoseFollower& follower) { follower._next = std::exchange(_followers, &follower); }

void Object::Unfollow(PoseFollower& follower)
{
    // Walks the links rather than the followers, so the first one needs no special case. An
    // unknown follower changes nothing.
    for (PoseFollower** link = &_followers; *link; link = &(*link)->_next)
        if (*link == &follower)
        {
            *link = std::exchange(follower._next, nullptr);
            return;
        }
}

void Object::computeWorld() const
{
    Matrix local = Matrix::Of(_position, _rotation, _scale);
    // Asking the parent brings all ancestors up to date first. A valid matrix therefore has valid
    // ancestors, and below a stale one all are stale, which is why moved may stop early.
    _world = _parent ? _parent->ToWorld() * local : local;
    _worldIsRight = true;
}

const Vector3& Object::LocalEuler() const
{
    if (!_eulerIsRight)
    {
        _euler = _rotation.Euler();
        _eulerIsRight = true;
    }
    return _euler;
}

void Object::SetLocalPosition(const Vector3& position)
{
    if (position == _position)
        return;
    aboutToMove(position, _rotation);
    _position = position;
    moved();
}

void Object::SetLocalRotation(const Quaternion& rotation)
{
    if (rotation == _rotation)
        return;
    aboutToMove(_position, rotation);
    _rotation = rotation;
    _eulerIsRight = false;
    moved();
}

void Object::SetLocalEuler(const Vector3& degrees)
{
    SetLocalRotation(Quaternion::FromEuler(degrees));
    // Must follow SetLocalRotation, which discards the cached angles. Keeping the given degrees
    // lets 370 read back as 370, not as an equivalent angle.
    _euler = degrees;
    _eulerIsRight = true;
}

void Object::SetLocalScale(const Vector3& scale)
{
    if (scale == _scale)
        return;
    // The scale is not part of the noted pose, so Drawn shows a new scale without blending.
    _scale = scale;
    moved();
}

void Object::SetLocalPose(const Vector3& position, const Quaternion& rotation)
{
    if (position == _position && rotation == _rotation)
        return;
    // Position and rotation change together, so the followers are told once instead of twice.
    aboutToMove(position, rotation);
    _position = position;
    _rotation = rotation;
    _eulerIsRight = false;
    moved();
}

Quaternion Object::Rotation() const
{
    Quaternion rotation = _rotation;
    // Each outer rotation goes on the left. Scales are left out, so even an uneven one cannot
    // distort the result.
    for (const Object* above = _parent; above; above = above->_parent)
        rotation = above->_rotation * rotation;
    return rotation;
}

Vector3 Object::WorldScale() const
{
    Vector3 scale = _scale;
    for (const Object* above = _parent; above; above = above->_parent)
    {
        const Vector3& outer = above->_scale;
        // Only the ancestors are tested, since an object's own uneven scale lies along its own
        // axes. Even scales simply multiply: 2 below 3 gives 6.
        if (outer.X != outer.Y || outer.Y != outer.Z)
        {
            // Below an uneven scale, a rotated object is not stretched along its own axes, so the stretch is measured.
            const Matrix &world = ToWorld(), axes = Matrix::Of({}, Rotation(), Vector3::One());
            return {Dot(world.X, axes.X), Dot(world.Y, axes.Y), Dot(world.Z, axes.Z)};
        }
        scale *= outer.X;
    }
    return scale;
}

void Object::SetPosition(const Vector3& position)
{
    SetLocalPosition(_parent ? _parent->PointToLocal(position) : position);
}

void Object::SetRotation(const Quaternion& rotation)
{
    // World rotation is parent times local, so the parent's inverse on the left gives the local
    // one.
    SetLocalRotation(_parent ? _parent->Rotation().Inverse() * rotation : rotation);
}

void Object::Turn(float degrees, const Vector3& ownAxis)
{
    // Normalised each time, or a saw that turns for an hour would change its size.
    SetLocalRotation((_rotation * Quaternion::AroundAxis(degrees, ownAxis)).Unit());
}

void Object::TurnInWorld(float degrees, const Vector3& worldAxis)
{
    // The new turn stands on the left and so acts about a world axis; in Turn it stands on the
    // right and acts about the object's own.
    SetRotation((Quaternion::AroundAxis(degrees, worldAxis) * Rotation()).Unit());
}

void Object::TurnTowards(const Quaternion& rotation, float mostDegrees)
{
    SetRotation(RotateTowards(Rotation(), rotation, mostDegrees));
}

const Matrix& Object::Drawn() const
{
    const Clocks& time = Time();
    // Blends only what moved in the latest tick, without a jump and by less than 10 units;
    // comparing squares (100) avoids a root.
    bool between = _before && _before->Tick == time.TickCount && !_before->Jumped && time.Blend < 1 &&
                   SquaredDistance(_before->Position, _position) < longestBlend * longestBlend;
    const Matrix* above = _parent ? &_parent->Drawn() : nullptr;
    // If the parent returned its plain world matrix, nothing above is being blended, and the plain
    // matrix serves here too.
    if (!between && (!above || above == &_parent->_world))
        return ToWorld();
    ToWorld(); // marks the pose as read, so that the next change is noticed
    // An ancestor's move raises this stamp as well, through moved, so the frame and the object's
    // own stamp are enough to check.
    if (_drawn && _drawnFrame == time.FrameCount && _drawnStamp == _poseStamp)
        return *_drawn;
    if (!_drawn)
        _drawn = std::make_unique<Matrix>();
    // With Blend at 0.25, a move from 0 to 4 is drawn at 1.
    Matrix local = between ? Matrix::Of(Lerp(_before->Position, _position, time.Blend),
                                        Lerp(_before->Rotation, _rotation, time.Blend), _scale)
                           : Matrix::Of(_position, _rotation, _scale);
    *_drawn = above ? *above * local : local;
    _drawnFrame = time.FrameCount;
    _drawnStamp = _poseStamp;
    return *_drawn;
}

// --- Components and ending ---

Component& Object::Add(const TypeInfo& type)
{
    // DescribeComponent leaves this unset for abstract classes and those without a default
    // constructor.
    if (!type.MakeComponent)
        throw std::logic_error(type.Name + " is not a component that can be added");
    World& world = App::Current().World;
    World::mustLive(*this);
    auto* component = static_cast<Component*>(type.MakeComponent());
    // Set after the constructor has run, so a component's constructor cannot use Self() or Type().
    component->_object = this;
    component->_type = &type;
    component->_serial = ++world._lastSerial;
    _components.push_back(component);
    ++world._componentCount;
    tellFollowers(); // the new component may listen to a collider of this object
    if (_active)
    {
        // Set before the call, so that SetEnabled inside OnCreated already reaches World.
        component->_created = true;
        world.Guard(*component, "OnCreated", [&] { component->OnCreated(); });
        world.refresh(*component);
    }
    return *component;
}

void Object::Destroy()
{
    if (!IsAlive() || _doomed)
        return;
    _doomed = true;
    App::Current().World._doomedObjects.emplace_back(this);
}

void Object::DestroyNow() { App::Current().World.end(*this); }

void Object::DestroyChildren()
{
    World& world = App::Current().World;
    for (Object* child : _children)
    {
        // A child that is already doomed is in the queue and must not enter it twice.
        if (!child->_doomed)
            world._doomedObjects.emplace_back(child);
        child->_doomed = true;
    }
    ++_childrenStamp;
    _children.clear(); // each child keeps its parent pointer and stays active until the end of the frame
}

bool Object::IsDoomed() const
{
    // Descendants of a doomed object have no flag of their own, so the whole chain of parents is
    // checked.
    for (const Object* object = this; object; object = object->_parent)
        if (object->_doomed || !object->IsAlive())
            return true;
    return false;
}

// The mark goes on the root of the moment; SetParent does not carry it along.
void Object::SurviveLoads() { Root()._survives = true; }

} // namespace tarnwick
