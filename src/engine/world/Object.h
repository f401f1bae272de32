#pragma once
#include "engine/base/Matrix.h"
#include "engine/describe/Types.h"
#include "engine/world/Ref.h"
#include <memory>
#include <span>
#include <string>
#include <vector>

namespace tarnwick
{

class Component;
class World;

/// What stays the same when an object gets another parent.
enum class Keep
{
    WorldPose,
    LocalPose
};

/// Whether a search includes inactive objects.
enum class Look
{
    ActiveOnly,
    Everywhere
};

/// A listener for changes of an object's pose, so that nobody has to poll every object.
class PoseFollower
{
public:
    /// Called when the pose in the world or the layer has changed, or a component was added. After a change of the
    /// pose, further ones are not reported until somebody has read the pose.
    virtual void OnPoseChanged() = 0;
    /// Called when the object or one of its ancestors got another parent.
    virtual void OnParentChanged() {}

protected:
    ~PoseFollower() = default;

private:
    friend class Object;
    PoseFollower* _next = nullptr;
};

/// A thing in the world or in a template: a name, a pose, children and components. Its behaviour is in its components.
/// Raw pointers to objects and components are valid until the end of the frame. To keep one longer, use a Ref.
class Object final : public Living
{
public:
    explicit Object(std::string name = {});
    ~Object() override;

    std::string Name;
    std::string Tag = "Untagged";
    int Layer() const { return _layer; }
    void SetLayer(int layer);
    /// Sets the layer of this object and of everything below it.
    void SetLayerBelow(int layer);

    // Tree.
    Object* Parent() const { return _parent; }
    void SetParent(Object* parent, Keep keep = Keep::WorldPose);
    std::span<Object* const> Children() const { return _children; }
    int ChildCount() const { return static_cast<int>(_children.size()); }
    Object& Child(int index) const { return *_children.at(static_cast<size_t>(index)); }
    /// Changes whenever a child is added, removed or moved to another index. For callers that cache what they found
    /// below.
    uint32_t ChildrenStamp() const { return _childrenStamp; }
    int SiblingIndex() const;
    /// An index beyond the end moves the object to the last place.
    void SetSiblingIndex(int index);
    void MakeFirst() { SetSiblingIndex(0); }
    void MakeLast() { SetSiblingIndex(1 << 30); }
    void PutBefore(const Object& sibling);
    /// Also true for the object itself.
    bool IsBelow(const Object& ancestor) const;
    Object& Root();
    /// 1 is the parent. Null if the tree is not that deep.
    Found<Object> Ancestor(int steps);
    /// A direct child by name or a descendant by path: "Arm/Hand".
    Found<Object> ChildNamed(std::string_view path) const;
    /// The first object with that name, depth first, starting with this one.
    Found<Object> FindNamed(std::string_view name);
    /// "Robot/Arm/Hand", from the root.
    std::string Path() const;
    /// Visits this object and everything below it, depth first, including inactive objects. Return false to skip what
    /// is below.
    template <class Visit>
    void Walk(Visit&& visit)
    {
        if (!visit(*this))
            return;
        for (size_t i = 0; i < _children.size(); ++i)
            _children[i]->Walk(visit);
    }

    // Activity.
    bool IsActiveSelf() const { return _activeSelf; }
    /// True if this object and all its ancestors are switched on. Never true in a template.
    bool IsActive() const { return _active; }
    void SetActive(bool active);
    bool IsTemplate() const { return _ofTemplate; }

    // Pose relative to the parent.
    const Vector3& LocalPosition() const { return _position; }
    const Quaternion& LocalRotation() const { return _rotation; }
    const Vector3& LocalScale() const { return _scale; }
    /// The angles as they were set, or in 0..360 if the rotation was set in another way.
    const Vector3& LocalEuler() const;
    void SetLocalPosition(const Vector3& position);
    void SetLocalRotation(const Quaternion& rotation);
    void SetLocalScale(const Vector3& scale);
    void SetLocalEuler(const Vector3& degrees);
    void SetLocalPose(const Vector3& position, const Quaternion& rotation);

    // Pose in the world.
    const Matrix& ToWorld() const
    {
        if (!_worldIsRight)
            computeWorld();
        return _world;
    }
    Vector3 Position() const { return ToWorld().Origin; }
    Quaternion Rotation() const;
    Vector3 Euler() const { return Rotation().Euler(); }
    /// The accumulated scale of this object and its ancestors, along the object's own axes.
    Vector3 WorldScale() const;
    void SetPosition(const Vector3& position);
    void SetRotation(const Quaternion& rotation);
    void SetEuler(const Vector3& degrees) { SetRotation(Quaternion::FromEuler(degrees)); }
    void SetPose(const Vector3& position, const Quaternion& rotation) { SetRotation(rotation), SetPosition(position); }
    Vector3 Right() const { return Rotation() * Vector3::Right(); }
    Vector3 Up() const { return Rotation() * Vector3::Up(); }
    Vector3 Forward() const { return Rotation() * Vector3::Forward(); }
    void SetForward(const Vector3& direction) { SetRotation(Quaternion::Look(direction)); }
    void LookAt(const Vector3& point) { SetForward(point - Position()); }
    /// Turns about an axis in the object's own space; TurnInWorld about an axis in the world.
    void Turn(float degrees, const Vector3& ownAxis);
    void TurnInWorld(float degrees, const Vector3& worldAxis);
    void TurnTowards(const Quaternion& rotation, float mostDegrees);
    Vector3 PointToWorld(const Vector3& local) const { return ToWorld().Point(local); }
    Vector3 PointToLocal(const Vector3& world) const { return ToWorld().Inverse().Point(world); }
    Vector3 DirectionToWorld(const Vector3& local) const { return Rotation() * local; }
    Vector3 DirectionToLocal(const Vector3& world) const { return Rotation().Inverse() * world; }
    /// The matrix to draw the object with. If ticks move it, this is interpolated between the last two ticks.
    const Matrix& Drawn() const;
    void Follow(PoseFollower& follower);
    void Unfollow(PoseFollower& follower);

    // Components.
    std::span<Component* const> Components() const { return _components; }
    /// OnCreated and OnEnabled have run when it returns; OnStarted is called later.
    template <class T>
    T& Add();
    Component& Add(const TypeInfo& type);
    /// The first component on this very object that is of that class or implements that interface.
    template <class T>
    Found<T> Find() const;
    /// The nearest one, on this object or an ancestor.
    template <class T>
    Found<T> FindAbove() const;
    /// The first one on this object or below, depth first.
    template <class T>
    Found<T> FindBelow(Look look = Look::ActiveOnly) const;
    /// The same, breadth first.
    template <class T>
    Found<T> FindNearestBelow(Look look = Look::ActiveOnly) const;
    template <class T>
    std::vector<T*> All() const;
    template <class T>
    std::vector<T*> AllBelow(Look look = Look::ActiveOnly) const;

    // Destruction.
    /// Destroys the object at the end of the frame, whatever its parent is by then. Until then it is still found,
    /// listed and stepped.
    void Destroy();
    /// Destroys the object before it returns, with all callbacks.
    void DestroyNow();
    /// Removes all children from counts, order, layout and searches at once, and destroys them at the end of the frame.
    void DestroyChildren();
    bool IsDoomed() const;
    /// Keeps the whole tree that this object belongs to when another scene is loaded.
    void SurviveLoads();

private:
    friend class World;
    friend class TreeReader;
    friend class Component;
    struct TickPose
    {
        Vector3 Position;
        Quaternion Rotation;
        int64_t Tick = 0;
        /// True if the object appeared or got another parent in that tick, so there is no earlier pose to interpolate
        /// from.
        bool Jumped = false;
    };

    void aboutToMove(const Vector3& position, const Quaternion& rotation);
    void jumped();
    void moved();
    void tellFollowers();
    void computeWorld() const;
    void detach();
    template <class T>
    void collect(std::vector<T*>& into, Look look) const;

    Object* _parent = nullptr;
    std::vector<Object*> _children;
    std::vector<Component*> _components;

    Vector3 _position;
    Quaternion _rotation;
    Vector3 _scale{1, 1, 1};
    mutable Vector3 _euler;
    mutable bool _eulerIsRight = true;
    mutable bool _worldIsRight = false;
    bool _activeSelf = true;
    bool _active = false;
    bool _ofTemplate = false;
    bool _doomed = false;
    bool _ending = false;
    bool _listedAsRoot = false;
    bool _survives = false;
    int8_t _layer = 0;
    uint32_t _poseStamp = 1; // changes with the pose in the world, also through an ancestor
    PoseFollower* _followers = nullptr;
    uint32_t _childrenStamp = 1;
    mutable Matrix _world;
    std::unique_ptr<TickPose> _before; // the pose before the last tick that moved it
    mutable std::unique_ptr<Matrix> _drawn;
    mutable int64_t _drawnFrame = -1;
    mutable uint32_t _drawnStamp = 0;
};

} // namespace tarnwick

#include "engine/world/Component.h"
