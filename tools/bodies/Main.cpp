#include "combat/effects/CombatEffectTypes.h"
#include "core/CoreTypes.h"
#include "engine/app/Engine.h"
#include "engine/base/Files.h"
#include "engine/describe/Node.h"
#include "robot/body/BodyPartConnector.h"
#include "robot/body/MechBodyPart.h"
#include "robot/body/RobotBodyTypes.h"
#include "voxel/VoxelTypes.h"
#include <cstdio>

using namespace tarnwick;

namespace
{
Node listOf(const std::vector<int>& numbers)
{
    Node list = Node::MakeList();
    for (int number : numbers)
        list.Add(Node::Of(int64_t(number)));
    return list;
}

const Node& need(const Node& in, const char* name, const std::string& file)
{
    if (const Node* member = in.Find(name))
        return *member;
    throw DataError(file, in.Line, std::string("'") + name + "' is missing");
}

/// The object's path relative to the root, such as "Hips/Spine/Voxels".
std::string pathBelow(const Object& root, const Object& object)
{
    return object.Parent() == &root ? object.Name : pathBelow(root, *object.Parent()) + "/" + object.Name;
}

/// The model, with a MechBodyPart for each named part and with whatever connections are given.
Node templateOf(const Node& body, Object& model, const std::string& modelPath, const std::string& file,
                const std::map<std::string, Node>& connections)
{
    Node root = Node::MakeRecord(), children = Node::MakeList();
    root.Add("template", Node::Of(modelPath));
    root.Add("name", Node::Of(model.Name));
    const Node& every = need(body, "every", file);
    for (const auto& [name, fields] : need(body, "parts", file).Members())
    {
        Object* slot = model.FindNamed(name);
        if (!slot)
            throw DataError(file, fields.Line, "the model has no part '" + name + "'");
        Node components = Node::MakeList();
        for (const auto& [type, usual] : every.Members())
        {
            Node component = Node::MakeRecord();
            Node& all = component.Add(type, usual);
            if (type == "MechBodyPart")
            {
                for (const auto& [field, value] : fields.Members())
                    all.Add(field, value);
                if (auto connection = connections.find(name); connection != connections.end())
                    all.Add("ParentConnection", connection->second);
            }
            components.Add(std::move(component));
        }
        Node child = Node::MakeRecord();
        child.Add("name", Node::Of(pathBelow(model, *slot) + "/Voxels"));
        child.Add("components", std::move(components));
        children.Add(std::move(child));
    }
    root.Add("children", std::move(children));
    return root;
}

std::map<std::string, Node> connectionsOf(Object& robot)
{
    BodyPartConnector::ConnectAll(robot);
    std::map<std::string, Node> connections;
    for (const MechBodyPart* part : robot.AllBelow<MechBodyPart>(Look::Everywhere))
    {
        const BodyPartConnection& connection = part->ParentConnection;
        if (!connection.ParentBodyPart)
            continue;
        Node& node = connections[part->Self().Parent()->Name] = Node::MakeRecord();
        node.Add("ParentBodyPart", Node::Of(pathBelow(robot, connection.ParentBodyPart->Self())));
        node.Add("PositionsInParent", listOf(connection.PositionsInParent));
        node.Add("PositionsInChild", listOf(connection.PositionsInChild));
    }
    return connections;
}

void bakeModel(App& app, const Node& body, const std::string& file, const std::string& modelPath,
               const std::string& baked, const std::string& path)
{
    const std::string result = baked + "/" + path + ".template";
    Object* model = app.Resources.Template(modelPath);
    if (!model)
        throw DataError(file, body.Line, "the model does not exist");
    Files::WriteText(result, WriteJson(templateOf(body, *model, modelPath, file, {})));
    Object* unconnected = app.Resources.Template(path);
    if (!unconnected)
        throw DataError(file, body.Line, "its template cannot be read; see the log for the reason");
    Object& robot = app.World.Instantiate(*unconnected);
    Files::WriteText(result, WriteJson(templateOf(body, *model, modelPath, file, connectionsOf(robot))));
    robot.DestroyNow();
}

void bake(App& app, const std::string& data, const std::string& baked, const std::string& path)
{
    const std::string file = data + "/" + path + ".body";
    const Node body = ParseJson(Files::ReadText(file), file);
    bakeModel(app, body, file, need(body, "model", file).Text(), baked, path);
    if (const Node* also = body.Find("also"))
        for (const auto& [models, bodies] : also->Members())
            for (const std::string& model : app.Resources.List(models, ".voxels"))
                bakeModel(app, body, file, model, baked, bodies.Text() + model.substr(models.size()));
}
} // namespace

int main(int count, char** values)
try
{
    if (count != 3)
    {
        std::puts("bake_bodies DATA BAKED      creates the templates of all bodies in a data folder");
        return 2;
    }
    const std::string data = values[1], baked = values[2];
    AppSettings settings;
    settings.Data = {data, baked};
    settings.IsEditing = true;
    settings.IsQuiet = true;
    App app(std::move(settings));
    App::Entered here(app);
    AddEngine(app);
    AddCoreTypes(app.Types);
    AddVoxels(app);
    AddCombatEffectTypes(app.Types);
    AddRobotBodyTypes(app.Types);
    for (const std::string& file : Files::ListTree(data, "*.body"))
        bake(app, data, baked,
             file.substr(data.size() + 1, file.size() - data.size() - 1 - std::string(".body").size()));
    return 0;
}
catch (const std::exception& error)
{
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
