#pragma once
#include "engine/world/Callback.h"
#include "engine/world/Object.h"
#include "engine/world/Resources.h"
#include <unordered_map>

namespace tarnwick
{

class App;
class SceneLoad;

/// Where a copy of a template is placed.
struct Placement
{
    /// Keeps the template's own pose, without a parent.
    Placement() = default;
    Placement(const Vector3& position, const Quaternion& rotation = {})
        : Position(position), Rotation(rotation), HasPose(true)
    {
    }
    /// Below a parent. The template's own pose is used as the local pose or, for Keep::WorldPose, as the pose in the
    /// world.
    Placement(Object& parent, Keep keep = Keep::LocalPose) : Parent(&parent), Kept(keep) {}
    /// Below a parent, at a pose in the world.
    Placement(const Vector3& position, const Quaternion& rotation, Object* parent)
        : Position(position), Rotation(rotation), HasPose(true), Parent(parent)
    {
    }

    Vector3 Position;
    Quaternion Rotation;
    bool HasPose = false;
    Object* Parent = nullptr;
    Keep Kept = Keep::LocalPose;
};

/// The objects of one App. Creates, copies, finds, steps and destroys them, and changes scenes.
class World
{
public:
    explicit World(App& app);
    ~World();

    Object& Create(std::string name, Object* parent = nullptr);
    /// Returns a deep copy of a template or any other object. References inside the tree point into the copy. All
    /// OnCreated and OnEnabled have run when it returns; OnStarted is called later.
    Object& Instantiate(const Object& source, const Placement& placement = {})
    {
        return instantiate(source, placement, nullptr, nullptr);
    }
    template <class T>
    requires std::is_base_of_v<Component, T> T& Instantiate(const T& source, const Placement& placement = {})
    {
        Component* copy = nullptr;
        instantiate(source.Self(), placement, &source, &copy);
        return static_cast<T&>(*copy);
    }
    /// Creates a tree that is never active, for templates made by code. It lives as long as the World.
    Object& CreateTemplate(std::string name);
    /// Takes ownership of a template's tree that was read from a file.
    void KeepTemplate(Object& root) { _templates.push_back(&root); }

    /// Root objects in order.
    std::span<Object* const> Roots() const { return _roots; }
    /// All components of a class or interface in the loaded scenes, in hierarchy order.
    template <class T>
    std::vector<T*> All(Look look = Look::ActiveOnly) const
    {
        std::vector<T*> all;
        for (Object* root : _roots)
        {
            auto below = root->AllBelow<T>(look);
            all.insert(all.end(), below.begin(), below.end());
        }
        return all;
    }
    template <class T>
    Found<T> First(Look look = Look::ActiveOnly) const
    {
        for (Object* root : _roots)
            if (T* found = root->FindBelow<T>(look))
                return found;
        return {};
    }
    /// Finds an object by name, or by path from a root, including inactive ones.
    Found<Object> FindNamed(std::string_view path) const;
    std::vector<Object*> ActiveWithTag(std::string_view tag) const;

    // Scenes: "Gameplay" is the file scenes/Gameplay.scene. A load destroys the whole old scene before it creates
    // anything of the new one.
    /// Switches to the scene at the end of this frame. If its file is missing or broken, the error is logged and the
    /// old scene stays.
    void LoadScene(const std::string& name);
    void LoadScene(int index);
    /// Loads what the scene needs piece by piece while the game keeps running; see SceneLoad.
    std::shared_ptr<SceneLoad> LoadSceneInBackground(const std::string& name);
    const std::string& SceneName() const { return _sceneName; }
    /// In the order of scenes/Scenes.json.
    const std::vector<std::string>& SceneNames() const;
    Signal<> SceneLoadBegins, SceneLoaded;

    size_t ObjectCount() const { return _objectCount; }
    size_t ComponentCount() const { return _componentCount; }

    // Called by App::Frame.
    void RunStarts();
    void RunPostStarts();
    enum class Step
    {
        Physics,
        Frame,
        LateFrame
    };
    void RunSteps(Step step);
    void DestroyDoomed();
    /// Destroys them and frees their memory immediately, so none of their code may be running.
    void FreeChildren(Object& parent);
    void SwitchScene();
    void AdvanceLoads();
    /// Destroys everything, including objects that survive loads.
    void Clear();
    /// Called when the App ends, and nobody can use the templates any more.
    void ClearTemplates() { FreeTemplates(std::vector(_templates)); }
    void FreeTemplates(std::span<Object* const> roots);

    /// Runs `call` for a component, with its name in the trail. Exceptions are logged.
    template <class F>
    void Guard(Component& component, const char* callback, F&& call);

private:
    friend class Object;
    friend class Component;
    friend class TreeReader;
    struct Start
    {
        int Stage;
        uint64_t Serial;
        Component* Target;
        bool operator<(const Start& o) const { return Stage != o.Stage ? Stage > o.Stage : Serial > o.Serial; }
    };

    Object& instantiate(const Object& source, const Placement& placement, const Component* wanted, Component** copy);
    /// Returns a copy that is neither a root nor a child, and whose callbacks have not run yet.
    Object& copyTree(const Object& source);
    /// Runs the callbacks that are due after objects became active or inactive: first every OnCreated, then OnEnabled
    /// or OnDisabled.
    void refresh(std::span<Object* const> trees);
    void refresh(Component& component);
    /// Throws if the object is gone, because anything attached to it would be lost with it.
    static void mustLive(const Object& object);
    void endDoomed();
    void freeDead();
    void endRoots(bool survivorsToo);
    void spreadActivity(Object& object, bool parentActive);
    void list(Component& component);
    void unlist(Component& component);
    void unlist(Component& component, int step);
    void end(Object& object);
    /// For an object that is inactive, and whose components know this.
    void endInactive(Object& object);
    void end(Component& component);
    void addRoot(Object& object);
    void removeRoot(Object& object);

    App& _app;
    std::vector<Object*> _roots;
    std::vector<Object*> _templates;
    std::vector<Component*> _steps[3];
    std::vector<Start> _starts; // a heap
    struct Noted
    {
        Component* Target;
        bool IsNew;
    };
    std::vector<Noted> _noted; // a stack for refresh, so that activating an object allocates nothing
    std::vector<Ref<Component>> _postStarts;
    std::vector<Ref<Object>> _doomedObjects;
    std::vector<Ref<Component>> _doomedComponents;
    std::vector<Component*> _deadComponents; // their memory is freed at the end of the frame
    std::vector<Object*> _deadObjects;
    std::vector<std::shared_ptr<SceneLoad>> _loads;
    std::string _sceneName, _nextScene;
    std::shared_ptr<const Node> _nextTree; // set if a background load has already read it
    mutable std::vector<std::string> _sceneNames;
    uint64_t _lastSerial = 0;
    size_t _objectCount = 0, _componentCount = 0;
    int _holes[3] = {};
};

/// A scene being read in the background.
class SceneLoad
{
public:
    /// 0..1. A load that is ready but must wait reports 0.9.
    float Progress() const { return _done ? 1.0f : _failed ? 0.0f : 0.9f * _needs.Progress(); }
    /// While false, the scene waits once it is ready. A waiting load is dropped when nobody holds it any more.
    bool MayActivate = true;
    bool IsDone() const { return _done; }
    bool HasFailed() const { return _failed; }

private:
    friend class World;
    std::string _name;
    std::shared_ptr<const Node> _tree;
    TemplateQueue _needs;
    bool _done = false, _failed = false;
};

} // namespace tarnwick
