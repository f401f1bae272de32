/*
 * Makes, copies, activates, steps and destroys the object trees of the running game, and replaces
 * one scene by another. A new tree first gets its active flags from spreadActivity, then refresh
 * calls OnCreated and OnEnabled on its components and queues those that want a start for
 * RunStarts. Enabled components stand in one list per step, where a disabled one leaves a null
 * entry until RunSteps closes the gaps. Destruction goes in stages: doomed entries wait for
 * endDoomed, end() runs the last callbacks and moves things to the dead lists, and freeSome
 * deletes them later, so that loops further up the stack can still hold their pointers.
 */
#include "engine/world/App.h"
#include "engine/world/TreeReader.h"
#include <unordered_set>

namespace tarnwick
{

namespace
{
// Shares its index with _steps, _places and _holes, and RunSteps gets that index from the value of
// Step, so the order here must match that enum.
constexpr uint32_t stepBits[3] = {Component::HearsPhysicsStep, Component::HearsFrame, Component::HearsLateFrame};

/// The start of the complete object, which field offsets are relative to.
void* whole(const Component& component) { return const_cast<void*>(dynamic_cast<const void*>(&component)); }

// Components and objects count together towards this limit.
constexpr size_t mostFreedAtOnce = 2000;

/// Calls `free` for each entry and removes those for which it returns true. It may append new entries, which stay. The
/// list keeps its memory, because the first use of new memory is slow.
template <class T, class Free>
void sift(std::vector<T*>& list, Free free)
{
    // Entries that `free` appends lie at `count` or beyond, so the loop doesn't visit them and the
    // erase only closes the gap before them. With 5 entries, 2 freed and 1 appended, kept is 3 and
    // indices 3 and 4 are erased, which leaves 4 entries. Access is by index because appending may
    // move the list's memory.
    size_t kept = 0;
    const size_t count = list.size();
    for (size_t i = 0; i < count; ++i)
        if (T* one = list[i]; !free(one))
            list[kept++] = one;
    list.erase(list.begin() + static_cast<ptrdiff_t>(kept), list.begin() + static_cast<ptrdiff_t>(count));
}

/// Frees the memory of destroyed components and objects. Those of a large level would take longer than a frame, so most
/// of them must wait for the next call.
void freeSome(std::vector<Component*>& components, std::vector<Object*>& objects, size_t most = mostFreedAtOnce)
{
    size_t freed = 0;
    const auto freeIf = [&](auto* one, bool isDue)
    {
        if (isDue)
            delete one, ++freed;
        return isDue;
    };
    // The body runs once even if `most` is 0, so components that were never created are deleted in
    // that case too. They also count as freed, so the total can exceed `most`.
    do // destructors may destroy more
    {
        // Components that were never active only notice their end in their destructor, so they cannot wait.
        sift(components,
             [&](Component* component) { return freeIf(component, freed < most || !component->HasBeenCreated()); });
        // Components may use their object up to and including their destructor.
        if (components.empty())
            sift(objects, [&](Object* object) { return freeIf(object, freed < most); });
    } while (freed < most && (!components.empty() || !objects.empty()));
}
} // namespace

World::World(App& app) : _app(app) {}

World::~World() { ClearTemplates(); }

// Puts the trees on the dead lists directly, because end() returns at once for anything that
// belongs to a template. None of their components gets a callback.
void World::FreeTemplates(std::span<Object* const> roots)
{
    const std::unordered_set<const Object*> freed(roots.begin(), roots.end());
    std::erase_if(_templates, [&](const Object* root) { return freed.contains(root); });
    for (Object* root : roots)
    {
        root->Walk(
            [&](Object& object)
            {
                _deadObjects.push_back(&object);
                _deadComponents.insert(_deadComponents.end(), object._components.begin(), object._components.end());
                return true;
            });
    }
    // Runs after all the walks, which still need the objects. It empties the dead lists
    // completely, so the caller must not hold pointers to anything destroyed earlier either.
    freeDead();
}

// Callers check with this before they allocate or link anything, so a failed call leaves the trees
// as they were.
void World::mustLive(const Object& object)
{
    if (!object.IsAlive())
        throw MissingReference("a destroyed object was used");
}

// --- Making ---

Object& World::Create(std::string name, Object* parent)
{
    // A null parent makes a root. Under a parent, the new object takes over its layer and whether
    // it belongs to a template.
    if (parent)
        mustLive(*parent);
    Object* object = new Object(std::move(name));
    ++_objectCount;
    object->_parent = parent;
    if (parent)
    {
        parent->_children.push_back(object);
        ++parent->_childrenStamp;
        object->_ofTemplate = parent->_ofTemplate;
        object->_layer = parent->_layer;
    }
    else
        addRoot(*object);
    object->jumped();
    // A root counts as having an active parent. No refresh is needed, because the new object has
    // no components yet.
    spreadActivity(*object, parent ? parent->_active : true);
    return *object;
}

// The root isn't added to _roots, so searches and scene changes pass it over. Objects created
// under it inherit _ofTemplate, which keeps them inactive.
Object& World::CreateTemplate(std::string name)
{
    Object* root = new Object(std::move(name));
    ++_objectCount;
    root->_ofTemplate = true;
    _templates.push_back(root);
    return *root;
}

// Works in two passes: it makes all objects and components first and copies the component fields
// afterwards, because a field may refer to something that comes later in the tree. Meanwhile
// Life::Copy leads from an original to its counterpart. The returned tree has no parent, isn't
// listed as a root and isn't active, so the caller must see to that.
Object& World::copyTree(const Object& source)
{
    std::vector<std::pair<const Component*, Component*>> components;
    std::vector<Life*> lives;
    auto pair = [&](const Living& from, Living& to)
    {
        if (Life* life = from.LifeIfAny())
        {
            life->Copy = &to;
            lives.push_back(life);
        }
    };
    auto copy = [&](auto& self, const Object& from) -> Object*
    {
        Object* to = new Object(from.Name);
        ++_objectCount;
        if (from.Tag != to->Tag)
            to->Tag = from.Tag;
        to->_layer = from._layer;
        to->_activeSelf = from._activeSelf;
        to->_position = from._position;
        to->_rotation = from._rotation;
        to->_scale = from._scale;
        to->_euler = from._euler;
        to->_eulerIsRight = from._eulerIsRight;
        pair(from, *to);
        to->_components.reserve(from._components.size());
        for (const Component* component : from._components)
        {
            auto* made = static_cast<Component*>(component->_type->MakeComponent());
            made->_object = to;
            made->_type = component->_type;
            // Copies get serials of their own, rising in the order of the walk: an object's
            // components come before those of its children. Entries in _starts carry this number.
            made->_serial = ++_lastSerial;
            made->_enabled = component->_enabled;
            ++_componentCount;
            to->_components.push_back(made);
            pair(*component, *made);
            components.emplace_back(component, made);
        }
        to->_children.reserve(from._children.size());
        for (const Object* child : from._children)
        {
            Object* made = self(self, *child);
            made->_parent = to;
            to->_children.push_back(made);
        }
        return to;
    };
    Object* root = copy(copy, source);
    Copier copier(_app.Types);
    for (auto [from, to] : components)
        CopyFields(copier, *from->_type, whole(*from), whole(*to));
    // These pointers are valid for this one copy only. Left in place, they would lead a later copy
    // of another tree into this one.
    for (Life* life : lives)
        life->Copy = nullptr;
    return *root;
}

Object& World::instantiate(const Object& source, const Placement& placement, const Component* wanted, Component** copy)
{
    mustLive(source);
    if (placement.Parent)
        mustLive(*placement.Parent);
    if (wanted && !wanted->IsAlive())
        throw MissingReference("a destroyed component was used");
    // `wanted` must be a component of `source` itself, not of a child. copyTree keeps the order of
    // components, so the one at index 2 has its copy at index 2. The copy is looked up before any
    // callback runs, because callbacks may remove components from the root.
    size_t index = 0;
    if (wanted)
        index = static_cast<size_t>(std::find(source._components.begin(), source._components.end(), wanted) -
                                    source._components.begin());
    Object& root = copyTree(source);
    if (wanted)
        *copy = root._components[index];
    root._parent = placement.Parent;
    if (placement.Parent)
    {
        placement.Parent->_children.push_back(&root);
        ++placement.Parent->_childrenStamp;
    }
    else
        addRoot(root);
    // An explicit pose comes first, then the world pose of the source if the parent is to leave it
    // unchanged. Otherwise the copied local values stand: a child at (1, 0, 0) under a parent at
    // (5, 0, 0), copied without a parent, ends up at (1, 0, 0).
    if (placement.HasPose)
        root.SetPose(placement.Position, placement.Rotation);
    else if (placement.Parent && placement.Kept == Keep::WorldPose)
        root.SetPose(source.Position(), source.Rotation());
    // A copy placed inside a template becomes part of it, so it is neither activated nor given
    // callbacks.
    if (placement.Parent && placement.Parent->_ofTemplate)
    {
        root.Walk([](Object& object) { return object._ofTemplate = true; });
        return root;
    }
    root.jumped();
    spreadActivity(root, placement.Parent ? placement.Parent->_active : true);
    Object* tree = &root;
    refresh({&tree, 1});
    return root;
}

// --- Activity ---

void World::spreadActivity(Object& object, bool parentActive)
{
    // Sets flags only; a refresh must follow before components notice. The walk stops where the
    // flag is already right, because the objects below depend on nothing else that has changed. If
    // a parent is deactivated, a child that was switched off itself is already inactive and its
    // subtree is skipped.
    bool active = object._activeSelf && parentActive && !object._ofTemplate && !object._ending;
    if (active == object._active)
        return;
    object._active = active;
    for (Object* child : object._children)
        spreadActivity(*child, active);
}

// Calls OnCreated throughout the trees before the first OnEnabled. _noted serves as a stack for
// nested calls: if this call holds entries 0 to 2, a refresh from within a callback uses 3 onwards
// and shrinks the list back to 3. Entries are read by index because such a call may move the
// memory.
void World::refresh(std::span<Object* const> trees)
{
    // Callbacks may change the trees, so collect the components first. Their memory is valid until the end of the
    // frame. A component is created even if a neighbour has just deactivated it, so that their order does not matter.
    const size_t first = _noted.size();
    for (Object* tree : trees)
        tree->Walk(
            [&](Object& object)
            {
                for (Component* component : object._components)
                    _noted.push_back({component, object._active && !component->_created});
                return true;
            });
    const size_t end = _noted.size();
    // _created and _ending are checked again here, because an earlier callback may have created
    // this component through a nested refresh or destroyed it.
    for (size_t i = first; i < end; ++i)
        if (Component* component = _noted[i].Target; _noted[i].IsNew && !component->_created && !component->_ending)
        {
            component->_created = true;
            Guard(*component, "OnCreated", [&] { component->OnCreated(); });
        }
    for (size_t i = first; i < end; ++i)
    {
        // Uses the state as it is now, not as it was noted. Routines stop when the object is
        // inactive; disabling just the component doesn't stop them here.
        Component& component = *_noted[i].Target;
        refresh(component);
        if (!component._object->_active)
            _app.Routines.StopAll(component);
    }
    _noted.resize(first);
}

// Acts only if the wanted state differs from _on, so repeated calls do nothing.
void World::refresh(Component& component)
{
    bool on = !component._ending && component._created && component._enabled && component._object->_active;
    if (on == component._on)
        return;
    // Set before the callback, so that a nested refresh sees the new state and doesn't call it a
    // second time.
    component._on = on;
    if (!on)
    {
        unlist(component);
        Guard(component, "OnDisabled", [&] { component.OnDisabled(); });
        return;
    }
    list(component);
    // RunSteps passes over components that haven't started, so one without start callbacks is
    // marked as started right away. _awaitsStart keeps a component that is disabled and enabled
    // again from being queued twice.
    if (!component._started && !component._awaitsStart)
    {
        if (component.Hears(Component::HearsStarted | Component::HearsPostStart))
        {
            component._awaitsStart = true;
            _starts.push_back({component._type->StartStage, component._serial, &component});
            std::push_heap(_starts.begin(), _starts.end());
        }
        else
            component._started = true;
    }
    Guard(component, "OnEnabled", [&] { component.OnEnabled(); });
}

void World::RunStarts()
{
    // Components queued by OnStarted are handled in the same call, so the loop needs a bound. With
    // 20 waiting at first, it gives up after 100020 entries and leaves the rest queued.
    const size_t most = _starts.size() + 100000;
    for (size_t count = 0; !_starts.empty(); ++count)
    {
        if (count == most)
        {
            _app.Log.Error("components keep adding new components as they start");
            return;
        }
        std::pop_heap(_starts.begin(), _starts.end());
        Component& component = *_starts.back().Target;
        _starts.pop_back();
        component._awaitsStart = false;
        if (!component._on || component._started)
            continue; // it is queued again when it is enabled again
        // Set before the callback, so that disabling and enabling the component inside OnStarted
        // doesn't queue it again.
        component._started = true;
        Guard(component, "OnStarted", [&] { component.OnStarted(); });
        if (component.Hears(Component::HearsPostStart))
            _postStarts.emplace_back(component);
    }
}

void World::RunPostStarts()
{
    // Entries added by these callbacks go into the emptied member list and wait for the next call.
    // A component destroyed in the meantime is skipped, but one that was merely disabled is still
    // called.
    std::vector<Ref<Component>> due;
    due.swap(_postStarts);
    for (const Ref<Component>& component : due)
        if (component)
            Guard(*component, "OnPostStart", [&] { component->OnPostStart(); });
}

// --- Steps ---

void World::list(Component& component)
{
    // A negative place means that the component isn't in that step's list, so listing it twice has
    // no effect. _wantsFrames matters for the frame step alone.
    for (int step = 0; step < 3; ++step)
        if (component.Hears(stepBits[step]) && component._places[step] < 0 &&
            (component._wantsFrames || stepBits[step] != Component::HearsFrame))
        {
            component._places[step] = static_cast<int>(_steps[step].size());
            _steps[step].push_back(&component);
        }
}

void World::unlist(Component& component)
{
    for (int step = 0; step < 3; ++step)
        unlist(component, step);
}

void World::unlist(Component& component, int step)
{
    if (component._places[step] < 0)
        return;
    // Erasing the entry would shift the others, making their _places wrong and causing a running
    // RunSteps to miss one. Unlisting b from [a, b, c] gives [a, null, c]; RunSteps later closes
    // the gap and sets c's place to 1.
    _steps[step][static_cast<size_t>(std::exchange(component._places[step], -1))] = nullptr;
    ++_holes[step];
}

// A component disabled by an earlier one in the same step has become null and is skipped. If it is
// enabled again during the step, it is appended beyond `count` and has to wait for the next one.
// The list may grow during a callback, so it is read by index.
void World::RunSteps(Step which)
{
    int step = static_cast<int>(which);
    std::vector<Component*>& all = _steps[step];
    size_t count = all.size(); // components added during this step are first called in the next one
    switch (which)
    {
    case Step::Physics:
        for (size_t i = 0; i < count; ++i)
            if (Component* component = all[i]; component && component->_started)
                Guard(*component, "OnPhysicsStep", [&] { component->OnPhysicsStep(); });
        break;
    case Step::Frame:
        for (size_t i = 0; i < count; ++i)
            if (Component* component = all[i]; component && component->_started)
                Guard(*component, "OnFrame", [&] { component->OnFrame(); });
        break;
    case Step::LateFrame:
        for (size_t i = 0; i < count; ++i)
            if (Component* component = all[i]; component && component->_started)
                Guard(*component, "OnLateFrame", [&] { component->OnLateFrame(); });
        break;
    }
    if (_holes[step] == 0)
        return;
    // Closing gaps is left until the loop is over, since it moves entries. Every place must then
    // be written again, or unlist would clear the wrong entry.
    _holes[step] = 0;
    std::erase(all, nullptr);
    for (size_t i = 0; i < all.size(); ++i)
        all[i]->_places[step] = static_cast<int>(i);
}

// --- Ending ---

void World::end(Component& component)
{
    // A callback of the component may try to destroy it again.
    if (component._ending || component._object->_ofTemplate)
        return;
    component._ending = true;
    if (component._on)
    {
        component._on = false;
        unlist(component);
        Guard(component, "OnDisabled", [&] { component.OnDisabled(); });
    }
    _app.Routines.StopAll(component);
    // Only a component that has had OnCreated gets OnDestroyed.
    if (component._created)
        Guard(component, "OnDestroyed", [&] { component.OnDestroyed(); });
    component.EndLife();
    // The object forgets the component, but the component keeps its _object pointer, which its
    // destructor and FreeChildren still use.
    std::erase(component._object->_components, &component);
    --_componentCount;
    _deadComponents.push_back(&component);
}

void World::end(Object& object)
{
    if (object._ending || object._ofTemplate)
        return;
    object._ending = true;
    object._doomed = true; // so that OnDisabled can tell destruction from deactivation
    object._activeSelf = false;
    // Deactivates the whole tree first, so OnDisabled has run throughout it before the first
    // OnDestroyed.
    spreadActivity(object, false);
    Object* tree = &object;
    refresh({&tree, 1});
    endInactive(object);
}

void World::endInactive(Object& object)
{
    // Set again because children come here directly, without passing through end().
    object._ending = object._doomed = true;
    object._activeSelf = false;
    // Anything already being destroyed further up the stack removes itself from the lists.
    auto next = [](auto& list)
    {
        auto found = std::find_if(list.begin(), list.end(), [](const auto* living) { return !living->_ending; });
        return found == list.end() ? nullptr : *found;
    };
    // Searches the list afresh each time, because callbacks may add or remove entries. Anything
    // they add under this object is therefore destroyed too. The object's own components go first,
    // then its children, then the object itself.
    while (Component* component = next(object._components))
        end(*component);
    // A callback may have saved a child by moving it to another parent.
    while (Object* child = next(object._children))
        endInactive(*child);
    object.detach();
    object.EndLife();
    --_objectCount;
    _deadObjects.push_back(&object);
}

void World::endDoomed()
{
    // Callbacks may doom further things, which land in the fresh lists and are handled in the next
    // round. Whatever is left after 100 rounds waits for the next call. An entry is spared if it
    // is already gone or its _doomed flag has been cleared.
    for (int round = 0; round < 100 && (!_doomedObjects.empty() || !_doomedComponents.empty()); ++round)
    {
        for (const Ref<Component>& component : std::exchange(_doomedComponents, {}))
            if (component && component->_doomed)
                end(*component);
        for (const Ref<Object>& object : std::exchange(_doomedObjects, {}))
            if (object && object->_doomed)
                end(*object);
    }
    if (_deadComponents.empty())
        return;
    // _starts holds plain pointers, so entries of dead components must go before their memory is
    // freed. Removing them breaks the heap order that RunStarts relies on, so the heap is rebuilt.
    std::erase_if(_starts, [](const Start& start) { return !start.Target->IsAlive(); });
    std::make_heap(_starts.begin(), _starts.end());
}

void World::DestroyDoomed()
{
    const size_t deadBefore = _deadComponents.size();
    endDoomed();
    // If many have just been destroyed, the frame is long enough without freeing them.
    const size_t destroyed = _deadComponents.size() - deadBefore;
    // Only components count as destroyed here: after 500 of them, up to 1500 things are freed, and
    // after 2000 or more the limit is 0.
    freeSome(_deadComponents, _deadObjects, mostFreedAtOnce - std::min(destroyed, mostFreedAtOnce));
}

// Destroys everything below `parent` and frees its memory before returning, regardless of the
// limit per frame. Other dead things stay in their lists. `parent` must not belong to a template,
// because end() leaves those alone.
void World::FreeChildren(Object& parent)
{
    std::unordered_set<const Object*> all;
    // Remembers the tree before it is taken apart, because the dead lists alone don't tell what
    // was below `parent`. The set includes `parent`, so components it has already lost are freed
    // as well.
    parent.Walk([&](Object& object) { return all.insert(&object).second; });
    while (parent.ChildCount() > 0)
        end(*parent._children.back());
    endDoomed(); // objects that were about to be destroyed still point to their parent
    const auto take = [&](auto& dead, auto isOfThem)
    {
        // Moves the matching entries to the back, where they can be cut off in one piece, and
        // keeps the order of the rest.
        const auto first = std::stable_partition(dead.begin(), dead.end(), std::not_fn(isOfThem));
        std::remove_reference_t<decltype(dead)> taken(first, dead.end());
        dead.erase(first, dead.end());
        return taken;
    };
    auto components = take(_deadComponents, [&](Component* component) { return all.contains(component->_object); });
    auto objects = take(_deadObjects, [&](Object* object) { return all.contains(object); });
    while (!components.empty() || !objects.empty())
        freeSome(components, objects);
}

void World::freeDead()
{
    // Ignores the limit per frame. Destructors may add to the lists, so it goes on until both are
    // empty.
    while (!_deadComponents.empty() || !_deadObjects.empty())
        freeSome(_deadComponents, _deadObjects);
}

void World::endRoots(bool survivorsToo)
{
    // Destroying an object may create others, such as debris or effects. Destroy these as well.
    for (int round = 0; round < 100; ++round)
    {
        // Also clears up after the previous round, so the function returns normally only when
        // nothing it destroyed is still waiting to be freed.
        DestroyDoomed();
        freeDead();
        std::vector<Object*> due;
        std::copy_if(_roots.begin(), _roots.end(), std::back_inserter(due),
                     [&](Object* root) { return survivorsToo || !root->_survives; });
        if (due.empty())
            return;
        // Goes through a copy, because ending a root changes _roots. A root that another one's
        // callback has already destroyed is still in memory, and end() returns at once for it.
        for (Object* root : due)
            end(*root);
    }
    _app.Log.Error("objects keep creating new ones as they are destroyed");
}

void World::Clear() { endRoots(true); }

// --- Finding ---

void World::addRoot(Object& object)
{
    _roots.push_back(&object);
    object._listedAsRoot = true;
}

void World::removeRoot(Object& object)
{
    std::erase(_roots, &object);
    object._listedAsRoot = false;
}

Found<Object> World::FindNamed(std::string_view path) const
{
    // "Level/Door/Handle" looks for "Door/Handle" below each root named "Level" until one has it.
    // A name without a slash is searched for in each root's tree, in the order of the roots.
    size_t slash = path.find('/');
    if (slash != std::string_view::npos)
    {
        for (Object* root : _roots)
            if (root->Name == path.substr(0, slash))
                if (Object* found = root->ChildNamed(path.substr(slash + 1)))
                    return found;
        return {};
    }
    for (Object* root : _roots)
        if (Object* found = root->FindNamed(path))
            return found;
    return {};
}

std::vector<Object*> World::ActiveWithTag(std::string_view tag) const
{
    std::vector<Object*> all;
    for (Object* root : _roots)
        root->Walk(
            [&](Object& object)
            {
                if (object.IsActive() && object.Tag == tag)
                    all.push_back(&object);
                // Nothing below an inactive object can be active, so its subtree needn't be
                // searched.
                return object.IsActive();
            });
    return all;
}

// --- Scenes ---

const std::vector<std::string>& World::SceneNames() const
{
    // An empty list means that the names haven't been read yet, so a missing or faulty file is
    // tried again at the next call.
    if (_sceneNames.empty())
        if (auto text = _app.Resources.Text("scenes/Scenes", ".json"))
        {
            try
            {
                ReadRecord(_app.Types, *text, _sceneNames, {}, "scenes/Scenes.json");
            }
            catch (const DataError& error)
            {
                _app.Log.Error(error.what());
            }
        }
    return _sceneNames;
}

void World::LoadScene(int index)
{
    const auto& names = SceneNames();
    if (index < 0 || index >= static_cast<int>(names.size()))
        _app.Log.Error("there is no scene number " + std::to_string(index));
    else
        LoadScene(names[static_cast<size_t>(index)]);
}

// Only notes the request, which SwitchScene carries out. A later request replaces an earlier one,
// while a name without a file leaves it in place. Clearing _nextTree makes SwitchScene read the
// file itself.
void World::LoadScene(const std::string& name)
{
    if (_app.Resources.FileOf("scenes/" + name + ".scene").empty())
        _app.Log.Error("there is no scene '" + name + "'");
    else
    {
        _nextScene = name;
        _nextTree = nullptr;
    }
}

// The scene file is read and parsed right here; only the templates it needs are left to
// AdvanceLoads. The result is never null: a failed load is returned with _failed set and isn't
// added to _loads.
std::shared_ptr<SceneLoad> World::LoadSceneInBackground(const std::string& name)
{
    auto load = std::make_shared<SceneLoad>();
    load->_name = name;
    auto text = _app.Resources.Text("scenes/" + name, ".scene");
    if (!text)
    {
        _app.Log.Error("there is no scene '" + name + "'");
        load->_failed = true;
        return load;
    }
    try
    {
        load->_tree = std::make_shared<const Node>(ParseJson(*text, "scenes/" + name + ".scene"));
        load->_needs = TemplateQueue(*load->_tree);
    }
    catch (const DataError& error)
    {
        _app.Log.Error(error.what());
        load->_failed = true;
        return load;
    }
    _loads.push_back(load);
    return load;
}

void World::AdvanceLoads()
{
    // A use count of 1 means that only this list still holds the load. Nobody can then set
    // MayActivate any more, so it would wait forever.
    std::erase_if(_loads, [](const auto& load) { return !load->MayActivate && load.use_count() == 1; });
    for (size_t i = 0; i < _loads.size(); ++i)
    {
        SceneLoad& load = *_loads[i];
        // Each load advances by one step per call and can be activated in the call after its last
        // step at the earliest. If another scene is already due, it stays in the list and tries
        // again later.
        if (!load._needs.IsEmpty())
            load._needs.Advance(_app);
        else if (load.MayActivate && _nextScene.empty())
        {
            _nextScene = load._name;
            _nextTree = load._tree;
        }
    }
}

void World::SwitchScene()
{
    if (_nextScene.empty())
        return;
    // Taken out first, so that a request made by a callback during the switch is kept for the next
    // call.
    std::string name = std::exchange(_nextScene, {});
    std::string file = "scenes/" + name + ".scene";
    std::shared_ptr<const Node> tree = std::exchange(_nextTree, nullptr);
    const bool hasReadAhead = tree != nullptr;
    // Parsing comes before anything is destroyed, so the current scene goes on if the file can't
    // be read.
    try
    {
        if (!tree)
            tree = std::make_shared<const Node>(
                ParseJson(_app.Resources.Text("scenes/" + name, ".scene").value_or(""), file));
    }
    catch (const DataError& error)
    {
        _app.Log.Error(error.what());
        return;
    }
    SceneLoadBegins();
    endRoots(false);
    _app.SceneGone();
    // After a background load, the templates in memory are the ones it has read ahead, so they
    // must stay.
    if (!hasReadAhead)
        _app.Resources.ForgetTemplates();

    _sceneName = name;
    TreeReader reader(_app, file);
    std::vector<Object*> roots = reader.ReadScene(*tree);
    for (Object* root : roots)
        addRoot(*root);
    // All roots are listed and have their flags before refresh runs the first OnCreated, which can
    // therefore find any object of the scene.
    for (Object* root : roots)
        spreadActivity(*root, true);
    // Do this before anything of the new scene runs, because that may load the same scene again.
    std::erase_if(_loads,
                  [&](const std::shared_ptr<SceneLoad>& load)
                  {
                      if (load->_name != name)
                          return false;
                      load->_done = true;
                      load->_tree = nullptr;
                      return true;
                  });
    refresh(roots);
    // Comes after the new scene has been read, so that what both scenes use needn't be loaded
    // again.
    _app.Resources.ForgetUnused();
    SceneLoaded();
}

} // namespace tarnwick
