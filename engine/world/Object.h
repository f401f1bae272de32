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

/// What stays as it is when an object gets another parent.
enum class Keep
{
    WorldPose,
    LocalPose
};

/// Whether a search also looks at what is switched off.
enum class Look
{
    ActiveOnly,
    Everywhere
};

/// Keeps something in step with an object's place: told at once, in place of asking every object all the time.
class PoseFollower
{
public:
    /// The pose in the world or the layer changed. Not told again before somebody has read the pose.
    virtual void OnPoseChanged() = 0;
    /// The object, or one above it, hangs below another parent.
    virtual void OnParentChanged() {}

protected:
    ~PoseFollower() = default;

private:
    friend class Object;
    PoseFollower* _next = nullptr;
};

/// A thing in the world or in a template: a name, a pose, children and components. What it does, its components do.
/// Raw pointers to objects and components hold until the end of the frame; for longer keep a Ref.
class Object final : public Living
{
public:
    explicit Object(std::string name = {});
    ~Object() override;

    std::string Name;
    std::string Tag = "Untagged";
    int Layer() const { return _layer; }
    void SetLayer(int layer);
    /// The layer of everything below, too.
    void SetLayerBelow(int layer);

    // Tree.
    Object* Parent() const { return _parent; }
    void SetParent(Object* parent, Keep keep = Keep::WorldPose);
    std::span<Object* const> Children() const { return _children; }
    int ChildCount() const { return static_cast<int>(_children.size()); }
    Object& Child(int index) const { return *_children.at(static_cast<size_t>(index)); }
    /// Changes whenever a child comes, goes or changes its place. For those who remember what they found below.
    uint32_t ChildrenStamp() const { return _childrenStamp; }
    int SiblingIndex() const;
    /// Beyond the end means last.
    void SetSiblingIndex(int index);
    void MakeFirst() { SetSiblingIndex(0); }
    void MakeLast() { SetSiblingIndex(1 << 30); }
    void PutBefore(const Object& sibling);
    /// This object itself counts.
    bool IsBelow(const Object& ancestor) const;
    Object& Root();
    /// 1 is the parent; none when the tree is not that deep.
    Found<Object> Ancestor(int steps);
    /// A direct child by name or a descendant by path: "Arm/Hand".
    Found<Object> ChildNamed(std::string_view path) const;
    /// Depth first, this object included.
    Found<Object> FindNamed(std::string_view name);
    /// "Robot/Arm/Hand", from the root.
    std::string Path() const;
    /// Depth first, this object first, inactive ones included. Return false to skip what is below.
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
    /// Active itself and below active parents only. Never true in a template.
    bool IsActive() const { return _active; }
    void SetActive(bool active);
    bool IsTemplate() const { return _ofTemplate; }

    // Pose below the parent.
    const Vector3& LocalPosition() const { return _position; }
    const Quaternion& LocalRotation() const { return _rotation; }
    const Vector3& LocalScale() const { return _scale; }
    /// As it was written, or in 0..360.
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
    /// The scale that has accumulated down to here, along its own axes.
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
    /// Turns about an axis of its own, or of the world.
    void Turn(float degrees, const Vector3& ownAxis);
    void TurnInWorld(float degrees, const Vector3& worldAxis);
    void TurnTowards(const Quaternion& rotation, float mostDegrees);
    Vector3 PointToWorld(const Vector3& local) const { return ToWorld().Point(local); }
    Vector3 PointToLocal(const Vector3& world) const { return ToWorld().Inverse().Point(world); }
    Vector3 DirectionToWorld(const Vector3& local) const { return Rotation() * local; }
    Vector3 DirectionToLocal(const Vector3& world) const { return Rotation().Inverse() * world; }
    /// Where it is drawn: between the last two ticks, for what ticks moved.
    const Matrix& Drawn() const;
    /// Changes with the pose in the world, by any ancestor too, once somebody has read that pose.
    uint32_t PoseStamp() const { return _poseStamp; }
    void Follow(PoseFollower& follower);
    void Unfollow(PoseFollower& follower);

    // Components.
    std::span<Component* const> Components() const { return _components; }
    /// All its OnCreated and OnEnabled have run when it returns; OnStarted comes later.
    template <class T>
    T& Add();
    Component& Add(const TypeInfo& type);
    /// The first on this very object of that class, or implementing that interface.
    template <class T>
    Found<T> Find() const;
    /// The nearest, on this object or an ancestor.
    template <class T>
    Found<T> FindAbove() const;
    /// The first on this object or below, depth first.
    template <class T>
    Found<T> FindBelow(Look look = Look::ActiveOnly) const;
    /// The same breadth first.
    template <class T>
    Found<T> FindNearestBelow(Look look = Look::ActiveOnly) const;
    template <class T>
    std::vector<T*> All() const;
    template <class T>
    std::vector<T*> AllBelow(Look look = Look::ActiveOnly) const;
    template <class T>
    std::vector<T*> AllAbove() const;

    // Ending.
    /// At the end of the frame, whatever its parent is by then; until then it is found, listed and stepped.
    void Destroy();
    /// Inside the call, with all callbacks.
    void DestroyNow();
    /// They leave counts, order, layout and searches at once, and end with the frame.
    void DestroyChildren();
    bool IsDoomed() const;
    /// Root objects only: it stays when another scene is loaded.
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
        /// It appeared in that tick or got another parent, and has not moved there from anywhere.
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
    uint32_t _poseStamp = 1;
    PoseFollower* _followers = nullptr;
    uint32_t _childrenStamp = 1;
    mutable Matrix _world;
    std::unique_ptr<TickPose> _before; // the pose before the tick that moved it last
    mutable std::unique_ptr<Matrix> _drawn;
    mutable int64_t _drawnFrame = -1;
    mutable uint32_t _drawnStamp = 0;
};

} // namespace tarnwick

#include "engine/world/Component.h"
