#include "engine/render/RenderTypes.h"
#include "engine/base/Files.h"
#include "engine/describe/Record.h"
#include "engine/render/Camera.h"
#include "engine/render/Effects.h"
#include "engine/render/Environment.h"
#include "engine/render/Light.h"
#include "engine/render/Lines.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "engine/world/App.h"

namespace tarnwick
{

void AddRenderTypes(Types& types)
{
    types.Add<MeshRenderer, Camera, Light, Environment, Glow, ColourGrading, LensFlare, ParticleSystem, LineRenderer,
              TrailRenderer>();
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

/// A list of simple shapes: { "box": [1, 2, 1], "at": [0, 1, 0], "turn": [0, 45, 0], "colour": "#8899AA" }, and
/// "cylinder": [radius, height] with "sides", "sphere": radius, "plane": [width, length] with "tile".
std::shared_ptr<Mesh> readMesh(App& app, const std::filesystem::path& file)
{
    Reader reader(app.Types, file.string());
    Node root = ParseJson(Files::ReadText(file.string()), file.string());
    auto mesh = std::make_shared<Mesh>();
    for (const Node& node : reader.Expect(root, Node::Kind::List).Items())
    {
        auto value = [&]<class T>(const char* name, T otherwise)
        {
            const Node* found = node.Find(name);
            return found ? valueOf<T>(reader, *found) : otherwise;
        };
        Colour32 colour = value("colour", Colour::White()).Bytes();
        std::shared_ptr<Mesh> shape;
        if (node.Find("box"))
            shape = Mesh::MakeBox(value("box", Vector3()), colour);
        else if (node.Find("cylinder"))
        {
            Vector2 size = value("cylinder", Vector2());
            shape = Mesh::MakeCylinder(size.X, size.Y, value("sides", 16), colour);
        }
        else if (node.Find("sphere"))
            shape = Mesh::MakeSphere(value("sphere", 0.5f), value("sides", 24) / 2, colour);
        else if (node.Find("plane"))
        {
            Vector2 size = value("plane", Vector2());
            shape = Mesh::MakePlane(size.X, size.Y, value("tile", 0.0f));
            shape->Colours.assign(shape->Positions.size(), colour);
        }
        else
            reader.Fail(node, "a shape is a box, a cylinder, a sphere or a plane");
        Matrix at = Matrix::Of(value("at", Vector3()), Quaternion::FromEuler(value("turn", Vector3())),
                               value("scale", Vector3::One()));
        mesh->Add(*shape, at);
    }
    return mesh;
}
} // namespace

void AddRenderLoaders(App& app)
{
    app.Resources.AddLoader<Texture>({".png", ".jpg", ".tga"},
                                     [](App&, const std::filesystem::path& file) { return Texture::Read(file); });
    app.Resources.AddLoader<Material>({".material"}, readMaterial);
    app.Resources.AddLoader<Mesh>({".mesh"}, readMesh);
}

} // namespace tarnwick
