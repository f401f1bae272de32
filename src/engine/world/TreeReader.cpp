#include "engine/world/TreeReader.h"
#include <limits>

namespace tarnwick
{

TreeReader::TreeReader(App& app, std::string file) : ReferenceReader(app.Types, std::move(file)), _app(app)
{
    UnknownMembersFail = true;
}

void TreeReader::FieldFailed(const DataError& error) { _app.Log.Error(error.what()); }

std::shared_ptr<Asset> TreeReader::FindAsset(TypeKey kind, const std::string& path, const Node& at)
{
    std::shared_ptr<Asset> asset = _app.Resources.Load(kind, path);
    if (!asset)
        Fail(at, "there is no '" + path + "' of the expected type");
    return asset;
}

void TreeReader::Finish(const TypeInfo& type, void* object, const Node& at)
{
    if (type.AfterReading)
        _hooks.push_back({&type, object, at.Line});
}

template <class Read>
void TreeReader::attempt(const Node& at, Read read)
{
    try
    {
        read();
    }
    catch (const DataError& error)
    {
        FieldFailed(error);
    }
    catch (const std::exception& error) // thrown by a component's own code
    {
        FieldFailed(DataError(File, at.Line, error.what()));
    }
}

void TreeReader::Refer(const Node& at, std::string text, std::function<bool(Object&)> fill)
{
    _references.push_back({at.Line, std::move(text), _current, std::move(fill)});
}

Object* TreeReader::ReadTemplate(const Node& tree)
{
    Expect(tree, Node::Kind::Record);
    Object& root = readNode(tree, nullptr, nullptr);
    root.Walk([](Object& object) { return object._ofTemplate = true; });
    _app.Resources._reading.back().Root = &root;
    resolve({&root});
    return &root;
}

std::vector<Object*> TreeReader::ReadScene(const Node& tree)
{
    std::vector<Object*> roots;
    attempt(tree,
            [&]
            {
                const Node* objects = Expect(tree, Node::Kind::Record).Find("objects");
                if (!objects)
                    Fail(tree, "a scene needs \"objects\"");
                for (const Node& node : Expect(*objects, Node::Kind::List).Items())
                    attempt(node,
                            [&] { roots.push_back(&readNode(Expect(node, Node::Kind::Record), nullptr, nullptr)); });
            });
    resolve(roots);
    return roots;
}

void TreeReader::ReadAlone(const TypeInfo& type, const Node& tree, void* into)
{
    ReadFields(*this, type, tree, into);
    resolve({});
}

Object& TreeReader::nested(const Node& path)
{
    const std::string& name = Expect(path, Node::Kind::Text).Text();
    if (_app.Resources.unfinished(name))
        Fail(path, "the template '" + name + "' contains itself");
    Object* source = _app.Resources.base(name);
    if (!source)
        Fail(path, "cannot load the template '" + name + "'");
    return *source;
}

Object& TreeReader::copyOf(const Node& path, const Node* swap, const Node* kinds)
{
    Object& source = nested(path);
    if (!swap && !kinds)
        return _app.World.copyTree(source);
    if (swap)
    {
        const std::vector<Node>& paths = Expect(*swap, Node::Kind::List).Items();
        if (paths.size() != 2)
            Fail(*swap, "a swap needs two templates: the one to replace, and its replacement");
        if (Expect(paths[0], Node::Kind::Text).Text() == path.Text())
            return _app.World.copyTree(nested(paths[1]));
    }
    TreeReader again(_app, path.Text() + ".template");
    again._swapAtRoot = swap;
    again._kindsAtRoot = kinds;
    const Node tree = ParseJson(_app.Resources.Text(path.Text(), ".template").value_or(""), again.File);
    if (swap && !tree.Find("template"))
        Fail(*swap, "'" + path.Text() + "' is not based on '" + swap->Items()[0].Text() + "'");
    Object& root = again.readNode(tree, nullptr, nullptr);
    again.resolve({&root});
    return root;
}

Object& TreeReader::readNode(const Node& node, Object* parent, Object* existing)
{
    Object* object = existing;
    bool changesCopy = existing != nullptr;
    if (const Node* path = node.Find("template"); path && !existing)
        attempt(*path,
                [&]
                {
                    object = &copyOf(*path, !parent && _swapAtRoot ? _swapAtRoot : node.Find("swap"),
                                     !parent && _kindsAtRoot ? _kindsAtRoot : node.Find("kinds"));
                    changesCopy = true;
                });
    if (!object)
    {
        object = new Object();
        ++_app.World._objectCount;
    }
    if (!existing && parent)
    {
        object->_parent = parent;
        parent->_children.push_back(object);
        if (!changesCopy)
            object->_layer = parent->_layer;
    }
    Object* before = std::exchange(_current, object);
    for (const Node::Member& entry : node.Members())
        attempt(entry.second,
                [&]
                {
                    const auto& [name, member] = entry;
                    if (name == "name")
                        object->Name = Expect(member, Node::Kind::Text).Text();
                    else if (name == "tag")
                        object->Tag = Expect(member, Node::Kind::Text).Text();
                    else if (name == "layer")
                    {
                        int layer = member.Is(Node::Kind::Whole)
                                        ? static_cast<int>(Whole(member, 0, 31))
                                        : _app.Layers.Of(Expect(member, Node::Kind::Text).Text());
                        if (layer < 0)
                            Fail(member, "there is no layer '" + member.Text() + "'");
                        object->SetLayer(layer);
                    }
                    else if (name == "active")
                        object->_activeSelf = Expect(member, Node::Kind::Bool).Bool();
                    else if (name == "position")
                        ReadNumbers(*this, member, "xyz", &object->_position.X);
                    else if (name == "scale")
                    {
                        if (member.IsNumber())
                            object->_scale = Vector3::One() * static_cast<float>(member.Real());
                        else
                            ReadNumbers(*this, member, "xyz", &object->_scale.X);
                    }
                    else if (name == "rotation" && member.Is(Node::Kind::List) && member.Items().size() == 4)
                    {
                        ReadNumbers(*this, member, "xyzw", &object->_rotation.X);
                        object->_eulerIsRight = false;
                    }
                    else if (name == "rotation")
                    {
                        Vector3 angles;
                        ReadNumbers(*this, member, "xyz", &angles.X);
                        object->_rotation = Quaternion::FromEuler(angles);
                        object->_euler = angles;
                        object->_eulerIsRight = true;
                    }
                    else if (name == "components")
                        readComponents(Expect(member, Node::Kind::List), *object, changesCopy);
                    else if (name == "children")
                        readChildren(Expect(member, Node::Kind::List), *object, changesCopy);
                    else if (name != "template" && name != "swap" && name != "kinds" && name != "new")
                        Fail(member, "a node has no '" + name + "'");
                });
    _current = before;
    return *object;
}

void TreeReader::readComponents(const Node& list, Object& object, bool changesCopy)
{
    std::vector<Component*> configured;
    for (const Node& entry : list.Items())
        attempt(entry,
                [&]
                {
                    const auto& members = Expect(entry, Node::Kind::Record).Members();
                    if (members.size() != 1)
                        Fail(entry, "a component must have the form { \"Type\": { fields } }");
                    const auto& [name, fields] = members[0];
                    const Node* kind = _kindsAtRoot && !object._parent ? _kindsAtRoot->Find(name) : nullptr;
                    const std::string& typeName = kind ? Expect(*kind, Node::Kind::Text).Text() : name;
                    const TypeInfo* type = AllTypes.Find(typeName);
                    if (!type || !type->MakeComponent)
                        Fail(entry, "there is no component type '" + typeName + "'");
                    const Node* isNew = Expect(fields, Node::Kind::Record).Find("$new");
                    Component* component = nullptr;
                    if (changesCopy && !(isNew && isNew->Bool()))
                        for (Component* candidate : object._components)
                            if (!component && candidate->_type == type &&
                                std::find(configured.begin(), configured.end(), candidate) == configured.end())
                                component = candidate;
                    if (!component)
                    {
                        component = static_cast<Component*>(type->MakeComponent());
                        component->_object = &object;
                        component->_type = type;
                        component->_serial = ++_app.World._lastSerial;
                        object._components.push_back(component);
                        ++_app.World._componentCount;
                    }
                    configured.push_back(component);
                    // Reading it again would invalidate references into its lists.
                    if (!_configured.insert(component).second)
                        Fail(entry, "this " + name + " is already configured above");
                    if (const Node* enabled = fields.Find("$enabled"))
                        component->_enabled = Expect(*enabled, Node::Kind::Bool).Bool();
                    ReadFields(*this, *type, fields, dynamic_cast<void*>(component));
                });
}

void TreeReader::readChildren(const Node& list, Object& object, bool changesCopy)
{
    for (const Node& entry : list.Items())
        attempt(entry,
                [&]
                {
                    Expect(entry, Node::Kind::Record);
                    const Node* name = entry.Find("name");
                    const Node* isNew = entry.Find("new");
                    Object* existing = nullptr;
                    if (changesCopy && name && !entry.Find("template") && !(isNew && isNew->Bool()))
                        existing = object.ChildNamed(name->Text());
                    if (existing && name->Text().find('/') != std::string::npos)
                    {
                        std::string own = existing->Name;
                        readNode(entry, &object, existing);
                        existing->Name = own;
                    }
                    else
                        readNode(entry, &object, existing);
                });
}

namespace
{
/// Finds the node that a name or path refers to. The least deep one wins.
class Nearest
{
public:
    explicit Nearest(std::string_view path) : _path(path) {}

    Object* Found = nullptr;
    /// Another match at the same depth, or null.
    Object* Other = nullptr;

    /// Searches `node` and everything below it, except `searched`, which has been searched before.
    void Look(Object& node, const Object* searched, int depth = 0)
    {
        if (&node == searched || depth > _depth)
            return;
        Take(node, depth);
        for (Object* child : node.Children())
            Look(*child, searched, depth + 1);
    }
    /// Considers only `node` itself, or a path that starts at it.
    void Take(Object& node, int depth = 0) { take(node, _path, depth); }

private:
    void take(Object& node, std::string_view path, int depth)
    {
        const size_t slash = path.find('/');
        if (node.Name != path.substr(0, slash))
            return;
        if (slash != std::string_view::npos)
        {
            for (Object* child : node.Children())
                take(*child, path.substr(slash + 1), depth);
            return;
        }
        Other = depth == _depth ? Found : nullptr;
        Found = &node;
        _depth = depth;
    }

    std::string_view _path;
    int _depth = std::numeric_limits<int>::max();
};
} // namespace

Object* TreeReader::find(const std::vector<Object*>& roots, const Reference& reference)
{
    std::string_view text = reference.Text;
    if (text == ".")
        return reference.From;
    if (text.starts_with('@'))
    {
        size_t hash = text.find('#');
        const std::string path(text.substr(1, hash == std::string_view::npos ? hash : hash - 1));
        Resources::Unfinished* unfinished = _app.Resources.unfinished(path);
        if (unfinished && !unfinished->Root)
            throw DataError(File, reference.Line, "the template '" + path + "' contains itself");
        if (unfinished)
            unfinished->IsOnlyCopied = false;
        Object* root = unfinished ? unfinished->Root : _app.Resources.Template(path);
        if (!root || hash == std::string_view::npos)
            return root;
        return find({}, {reference.Line, std::string(text.substr(hash + 1)), root, {}});
    }
    // Search below the component's own node, then that node itself. Then do the same for its parent, and so on.
    Nearest nearest(text);
    Object* searched = nullptr;
    for (Object* scope = reference.From; !nearest.Found; searched = std::exchange(scope, scope->_parent))
    {
        for (Object* node : scope ? scope->_children : roots)
            nearest.Look(*node, searched);
        if (!scope)
            break;
        if (!nearest.Found)
            nearest.Take(*scope);
    }
    if (nearest.Other)
        throw DataError(File, reference.Line,
                        "'" + reference.Text + "' is ambiguous: it may mean " + nearest.Other->Path() + " or " +
                            nearest.Found->Path());
    return nearest.Found;
}

void TreeReader::resolve(const std::vector<Object*>& roots)
{
    for (const Reference& reference : _references)
    {
        Node at;
        at.Line = reference.Line;
        attempt(at,
                [&]
                {
                    Object* object = find(roots, reference);
                    if (!object)
                        Fail(at, "there is no '" + reference.Text + "'");
                    if (!reference.Fill(*object))
                        Fail(at, "'" + reference.Text + "' has no component of the expected type");
                });
    }
    _references.clear();
    for (const Hook& hook : std::exchange(_hooks, {}))
    {
        Node at;
        at.Line = hook.Line;
        ReferenceReader::Finish(*hook.Type, hook.Object, at);
    }
}

} // namespace tarnwick
