#include "engine/render/RenderTypes.h"
#include "engine/base/Files.h"
#include "engine/describe/Record.h"
#include "engine/render/Camera.h"
#include "engine/render/Effects.h"
#include "engine/render/Environment.h"
#include "engine/render/Light.h"
#include "engine/render/Lines.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Occluder.h"
#include "engine/render/ParticleSystem.h"
#include "engine/world/App.h"

namespace tarnwick
{

void AddRenderTypes(Types& types)
{
    types.Add<MeshRenderer, Camera, Occluder, Light, Environment, Glow, ColourGrading, LensFlare, FlareBatch,
              ParticleSystem, LineRenderer, TrailRenderer>();
}

namespace
{
template <class T>
T valueOf(Reader& reader, const Node& node)
{
    T value{};
    ValueOps<T>::Read(reader, node, value);
    return value;
}

std::shared_ptr<Material> readMaterial(App& app, const std::filesystem::path& file)
{
    Reader reader(app.Types, file.string());
    Node root = ParseJson(Files::ReadText(file.string()), file.string());
    auto material = std::make_shared<Material>();
    for (const auto& [name, node] : reader.Expect(root, Node::Kind::Record).Members())
    {
        if (name == "shader")
            material->Shader = reader.Expect(node, Node::Kind::Text).Text();
        else if (name == "blend")
            material->Blend = valueOf<Material::Blending>(reader, node);
        else if (name == "bothSides")
            material->BothSides = valueOf<bool>(reader, node);
        else if (name == "scale")
            material->SetTextureScale(valueOf<Vector2>(reader, node));
        else if (name == "offset")
            material->SetTextureOffset(valueOf<Vector2>(reader, node));
        else if (name == "scroll")
            material->ScrollSpeed = valueOf<Vector2>(reader, node);
        else if (!name.starts_with("_"))
            reader.Fail(node, "a material has no '" + name + "'");
        else if (node.IsNumber())
            material->SetNumber(name, valueOf<float>(reader, node));
        else if (name.find("Tex") != std::string::npos)
        {
            const std::string& path = reader.Expect(node, Node::Kind::Text).Text();
            std::shared_ptr<Texture> texture = app.Resources.Load<Texture>(path);
            if (!texture)
                reader.Fail(node, "there is no picture '" + path + "'");
            material->SetTexture(name, texture);
        }
        else
            material->SetColour(name, valueOf<Colour>(reader, node));
    }
    return material;
}

template <class T>
T member(Reader& reader, const Node& node, const char* name, T otherwise)
{
    const Node* found = node.Find(name);
    return found ? valueOf<T>(reader, *found) : otherwise;
}

Mesh readShapes(Reader& reader, const Node& list, Random& chance);

/// Reads one entry of a .mesh file, placed around the origin.
Mesh readShape(Reader& reader, const Node& node, Random& chance)
{
    auto value = [&](const char* name, auto otherwise) { return member(reader, node, name, otherwise); };
    if (const Node* group = node.Find("shapes"))
        return readShapes(reader, *group, chance);
    if (const std::string path = value("mesh", std::string()); !path.empty())
    {
        const std::shared_ptr<Mesh> other = App::Current().Resources.Load<Mesh>(path);
        if (!other)
            reader.Fail(node, "there is no mesh '" + path + "'");
        Mesh copy;
        copy.Add(*other);
        return copy;
    }
    Mesh shape;
    if (node.Find("box"))
        shape = *Mesh::MakeBox(value("box", Vector3()));
    else if (const Vector2 size = value("cylinder", Vector2()); node.Find("cylinder"))
        shape = *Mesh::MakeCylinder(size.X, size.Y, value("sides", 16));
    else if (node.Find("sphere"))
        shape = *Mesh::MakeSphere(value("sphere", 0.5f), value("sides", 24) / 2);
    else if (const Vector2 area = value("plane", Vector2()); node.Find("plane"))
        shape = *Mesh::MakePlane(area.X, area.Y, value("tile", 0.0f));
    else
        reader.Fail(node, "a shape needs \"box\", \"cylinder\", \"sphere\", \"plane\", \"mesh\" or \"shapes\"");

    const auto choice = value("colours", std::vector<Colour>());
    const Colour colour = choice.empty() ? value("colour", Colour::White())
                                         : choice[static_cast<size_t>(chance.Int(0, static_cast<int>(choice.size())))];
    const Colour below = value("below", colour);
    const int up = node.Find("plane") ? 2 : 1;
    const Bounds box = shape.Box();
    for (size_t i = 0; i < shape.Positions.size(); ++i)
        shape.Colours[i] = Lerp(below, colour, InverseLerp(box.Min[up], box.Max[up], shape.Positions[i][up])).Bytes();
    return shape;
}

/// See docs/drawing.md.
Mesh readShapes(Reader& reader, const Node& list, Random& chance)
{
    constexpr std::string_view known[] = {"box",    "cylinder", "sphere", "plane", "shapes", "sides", "tile",
                                          "at",     "turn",     "scale",  "times", "step",   "round", "scatter",
                                          "colour", "colours",  "below",  "mesh",  "without"};
    Mesh mesh;
    for (const Node& node : reader.Expect(list, Node::Kind::List).Items())
    {
        for (const auto& [name, content] : reader.Expect(node, Node::Kind::Record).Members())
            if (std::find(std::begin(known), std::end(known), name) == std::end(known))
                reader.Fail(content, "a shape has no '" + name + "'");
        auto value = [&](const char* name, auto otherwise) { return member(reader, node, name, otherwise); };
        const int round = value("round", 1), times = value("times", 1);
        const Vector3 step = value("step", Vector3()), scatter = value("scatter", Vector3());
        const auto without = value("without", std::vector<int>());
        for (int turn = 0; turn < round; ++turn)
            for (int i = 0; i < times && std::ranges::count(without, turn) == 0; ++i)
            {
                const float yaw = 360 * static_cast<float>(turn) / static_cast<float>(round);
                const Vector3 place =
                    value("at", Vector3()) + step * static_cast<float>(i) + Scale(scatter, chance.InUnitSphere());
                mesh.Add(readShape(reader, node, chance),
                         Matrix::Of({}, Quaternion::FromEuler({0, yaw, 0}), Vector3::One()) *
                             Matrix::Of(place, Quaternion::FromEuler(value("turn", Vector3())),
                                        value("scale", Vector3::One())));
            }
    }
    return mesh;
}

std::shared_ptr<Mesh> readMesh(App& app, const std::filesystem::path& file)
{
    Reader reader(app.Types, file.string());
    Random chance(1); // a fixed seed, so that the shape is the same in every game
    const Mesh shapes = readShapes(reader, ParseJson(Files::ReadText(file.string()), file.string()), chance);
    return std::make_shared<Mesh>(shapes); // copied to get rid of unused capacity
}

/// Reads a picture. A .target file contains the [width, height] of a picture that a camera draws.
std::shared_ptr<Texture> readTexture(App& app, const std::filesystem::path& file)
{
    if (file.extension() != ".target")
        return Texture::Read(file);
    Reader reader(app.Types, file.string());
    const auto size = valueOf<Vector2>(reader, ParseJson(Files::ReadText(file.string()), file.string()));
    return Texture::MakeTarget(CutToInt(size.X), CutToInt(size.Y));
}
} // namespace

void AddRenderLoaders(App& app)
{
    app.Resources.AddLoader<Texture>({".png", ".jpg", ".tga", ".target"}, readTexture);
    app.Resources.AddLoader<Material>({".material"}, readMaterial);
    app.Resources.AddLoader<Mesh>({".mesh"}, readMesh);
}

} // namespace tarnwick
