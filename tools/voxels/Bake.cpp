/*
 * Turns a model of voxel parts into the templates and voxel data that the game loads. Bake decides
 * on the layout: a single part is written alone, while several get files of their own and a shared
 * template in which bakeJoint nests their joints. Small helpers build the JSON nodes, and bakePart
 * moves a part's voxels into a dense grid. The paths that Bake passes to bakePart must match the
 * references that bakeJoint writes.
 */
#include "tools/voxels/Bake.h"
#include "engine/base/Files.h"
#include "engine/describe/Node.h"
#include "voxel/StoredVoxels.h"

namespace tarnwick
{

namespace
{
// The edge of one voxel in the game's units, before the model's scale.
constexpr float voxelSize = 0.1f;

Node listOf(const Vector3& v)
{
    Node list = Node::MakeList();
    for (int axis = 0; axis < 3; ++axis)
        list.Add(Node::OfFloat(v[axis]));
    return list;
}

Node node(const std::string& name, const Vector3& position)
{
    Node object = Node::MakeRecord();
    object.Add("name", Node::Of(name));
    object.Add("position", listOf(position));
    return object;
}

// Returns the whole "components" list with its single entry, a record whose key is the type and
// whose value holds the fields.
Node component(const std::string& type, Node fields)
{
    Node entry = Node::MakeRecord(), list = Node::MakeList();
    entry.Add(type, std::move(fields));
    list.Add(std::move(entry));
    return list;
}

void addSizes(Node& fields, const CubelithPoint& size)
{
    fields.Add("XSize", Node::Of(int64_t(size.X)));
    fields.Add("YSize", Node::Of(int64_t(size.Y)));
    fields.Add("ZSize", Node::Of(int64_t(size.Z)));
}

/// Writes a volume with one frame. `path` is where its voxels are stored.
void bakePart(const Model& model, const Part& part, const std::string& folder, const std::string& path)
{
    const CubelithBox bounds = part.Voxels.Bounds();
    // Both corners belong to the box, hence the added 1: from -2 to 3 there are 6 voxels.
    const CubelithPoint size = bounds.TopRightBack - bounds.BottomLeftFront + CubelithPoint(1, 1, 1);
    // The part stores only its filled voxels, but the file needs the whole box, so everything
    // starts as inactive.
    std::vector<Voxel> voxels(static_cast<size_t>(size.X * size.Y * size.Z),
                              {VoxelState::Inactive, Voxel::UsualValue, {}});
    // The grid refers to the vector's memory, so voxels set below show up in it. The vector must
    // not be resized while the grid is in use.
    const VoxelGrid grid{voxels.data(), size};
    for (const auto& [at, colour] : part.Voxels.Voxels)
    {
        // Makes the lowest corner zero, as parts may have negative coordinates but indices may
        // not.
        const CubelithPoint place = at - bounds.BottomLeftFront;
        voxels[static_cast<size_t>(grid.Index(place.X, place.Y, place.Z))] = {VoxelState::Active, Voxel::UsualValue,
                                                                              colour};
    }
    Files::WriteBytes(folder + "/" + path + ".frame", StoredVoxels::Store(grid));

    // The joint as seen from the lowest corner of the box. With the corner at -2 and the joint at
    // 2, it is 4 voxels or 0.4.
    const Vector3 pivot = (part.Joint - bounds.BottomLeftFront.ToVector3()) * voxelSize,
                  extent = size.ToVector3() * voxelSize;
    Node volume = Node::MakeRecord(), frames = Node::MakeList();
    // The same string names the child object below that holds the frame; "Hitbox" is likewise
    // shared with its object. Change them together.
    frames.Add(Node::Of(std::string("Frame 1")));
    addSizes(volume, size);
    volume.Add("VoxelSize", Node::OfFloat(voxelSize));
    volume.Add("Pivot", listOf(pivot));
    volume.Add("Frames", std::move(frames));
    volume.Add("Hitbox", Node::Of(std::string("Hitbox")));
    volume.Add("Material", Node::Of(std::string("materials/Voxels")));
    volume.Add("RuntimOnlyMesh", Node::Of(true));

    // The box holds the size of the volume. It collides with nothing unless it is switched on.
    Node box = Node::MakeRecord();
    box.Add("$enabled", Node::Of(false));
    box.Add("IsTrigger", Node::Of(true));
    box.Add("Size", listOf(extent));
    box.Add("Centre", listOf(extent / 2));
    // The box and the frame start at their lowest corner, so moving both by -pivot puts the joint
    // at the origin, where the part has to turn. In the example above, 6 voxels then reach from
    // -0.4 to 0.2.
    Node hitbox = node("Hitbox", -pivot);
    hitbox.Add("components", component("BoxCollider", std::move(box)));

    Node frame = Node::MakeRecord();
    addSizes(frame, size);
    // The path has neither the output folder nor the extension ".frame".
    frame.Add("bserializedVoxels", Node::Of(path));
    Node frameObject = node("Frame 1", -pivot);
    frameObject.Add("components", component("Frame", std::move(frame)));

    Node root = node(part.Name, {}), children = Node::MakeList();
    root.Add("scale", Node::OfFloat(model.Scale));
    root.Add("components", component("Volume", std::move(volume)));
    children.Add(std::move(hitbox));
    children.Add(std::move(frameObject));
    root.Add("children", std::move(children));
    Files::WriteText(folder + "/" + path + ".template", WriteJson(root, true));
}

/// Returns the object for a part's joint, with the part and everything attached to it.
Node bakeJoint(const Model& model, const Part& part, const Vector3& parentJoint, const std::string& path)
{
    // Relative to the parent's joint, since the objects are nested. The scale is included here
    // because joints have none of their own; it is set on the part's template. Five voxels at a
    // scale of 2 give 5 * 0.1 * 2 = 1.
    Node joint = node(part.Name, (part.Joint - parentJoint) * (voxelSize * model.Scale));
    Node children = Node::MakeList();
    // A joint alone has no voxels and no template to refer to, but it can still carry other parts.
    if (!part.IsJointAlone)
    {
        Node voxels = Node::MakeRecord();
        voxels.Add("template", Node::Of(path + "/" + part.Name));
        voxels.Add("name", Node::Of(std::string("Voxels")));
        children.Add(std::move(voxels));
    }
    // Finds children by the name of their parent, so names must be unique within a model. The
    // order of Parts does not matter: a child may come before its parent.
    for (const Part& child : model.Parts)
        if (child.Parent == part.Name)
            children.Add(bakeJoint(model, child, part.Joint, path));
    joint.Add("children", std::move(children));
    return joint;
}
} // namespace

void Bake(const Model& model, const std::string& folder, const std::string& path)
{
    // A single part needs no tree of joints, and its files take the model's own path.
    if (model.Parts.size() == 1)
        return bakePart(model, model.Parts[0], folder, path);
    Node root = node(model.Name, {}), children = Node::MakeList();
    for (const Part& part : model.Parts)
    {
        if (!part.IsJointAlone)
            bakePart(model, part, folder, path + "/" + part.Name);
        // Starts the tree at parts without a parent. The others are added by bakeJoint, and adding
        // them here too would duplicate them.
        if (part.Parent.empty())
            children.Add(bakeJoint(model, part, {}, path));
    }
    root.Add("children", std::move(children));
    Files::WriteText(folder + "/" + path + ".template", WriteJson(root, true));
}

} // namespace tarnwick
