/*
 * Loads placeable templates into a map keyed by file name and answers what recipes need to know
 * about each: its box, foot, surface, values and animation calls. Both constructors fill the map
 * through add, and Find hands out pointers into it. The answers are worked out from the template
 * on request, and only the surface is kept after the first call. OptionsOf and TextOf then
 * describe the single values that Values returns.
 */
#include "tools/levels/Library.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/MeshRenderer.h"
#include "level/blocks/BlockConstructor.h"
#include "level/objects/LevelEditorRenameItem.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/sections/SectionMember.h"

namespace tarnwick
{

namespace
{
/// A substitute for the SectionMember that a thing gets when it is placed.
SectionMember& someSectionMember()
{
    // The App holds the reference, so each App makes its own substitute at the first call and
    // later calls reuse it.
    Ref<SectionMember>& member = App::Current().Kept<Ref<SectionMember>>();
    if (!member)
        member = App::Current().World.CreateTemplate("Member").Add<SectionMember>();
    return *member;
}

// Climbs from the part to the root and stops at the first inactive object. The root's own state
// counts, but not that of its ancestors. `part` must be the root or lie below it, because each
// parent is dereferenced on the way.
bool isShown(const Object& part, const Object& root)
{
    return part.IsActiveSelf() && (&part == &root || isShown(*part.Parent(), root));
}
} // namespace

Bounds Placeable::Box() const
{
    // A block's body wins even if the template has colliders or a mesh as well.
    if (const BlockConstructor* block = Template->Find<BlockConstructor>())
        return {{}, block->BaseSize()};
    Bounds box;
    // Several colliders give the one box that encloses them all. Two boxes 2 wide, centred at X 0
    // and 3, give a box from -1 to 4.
    for (const BoxCollider* collider : Template->All<BoxCollider>())
        box.Add(Bounds::Around(collider->Centre(), collider->Size()));
    if (!box.IsEmpty())
        return box;
    if (const MeshRenderer* renderer = Template->Find<MeshRenderer>(); renderer && renderer->Mesh)
        return renderer->Mesh->Box();
    return Bounds::Around({}, Vector3::One());
}

Vector3 Placeable::Foot() const
{
    const Bounds box = Box();
    // Both X and Z must begin within 0.01 of the origin to count as a corner. A box from (0, 0, 0)
    // to (4, 2, 6) gives the foot (2, 0, 3), while one that begins at X -2 gives zero. Y is 0 in
    // both cases, so a box that begins above or below the origin does not move the foot
    // vertically.
    const bool beginsAtOrigin = std::abs(box.Min.X) < 0.01f && std::abs(box.Min.Z) < 0.01f;
    return beginsAtOrigin ? Vector3(box.Centre().X, 0, box.Centre().Z) : Vector3();
}

const Facets& Placeable::Surface() const
{
    if (_surface)
        return *_surface;
    // Set before the check for props, so that an empty result is remembered too.
    _surface.emplace();
    if (Entry->PathUnderResources.starts_with(std::string(LevelObjectEntry::Folder) + "Props/"))
        for (const MeshRenderer* renderer : Template->AllBelow<MeshRenderer>(Look::Everywhere))
            if (renderer->Mesh && isShown(renderer->Self(), *Template))
                for (Facet& facet : FacetsOf(*renderer->Mesh))
                {
                    facet.Material = renderer->Material.get();
                    // Takes the facet from the mesh's space through the world into the template's
                    // own space. The template's own position, rotation and scale cancel out.
                    _surface->push_back(facet.Moved(Template->ToWorld().Inverse() * renderer->Self().ToWorld()));
                }
    return *_surface;
}

CustomInspectorValues Placeable::Values() const
{
    std::vector<Component*> components = ObjectPlacedInLevel::ComponentsWithValues(*Template);
    // The substitute goes where the root's own components end: with three of them it becomes the
    // fourth. This relies on ComponentsWithValues listing all components of the root first.
    // Sections get no substitute.
    if (!Entry->IsSection())
        components.insert(components.begin() + std::ssize(Template->Components()), &someSectionMember());
    CustomInspectorValues values;
    for (Component* component : components)
        for (const FieldInfo& field : component->Type().Fields)
            if (field.InLevelEditor)
                if (auto value = CustomInspectorValue::Of(*component, field))
                    values.push_back(std::move(value));
    return values;
}

std::vector<std::string> Placeable::Calls() const
{
    std::vector<std::string> calls;
    for (const Component* component : ObjectPlacedInLevel::ComponentsWithValues(*Template))
        for (const MethodInfo& method : component->Type().Methods)
            if (method.FromAnimation)
                calls.emplace_back(method.Name);
    return calls;
}

// Reads only the first data folder, so templates in later folders are not found by this library.
RecipeLibrary::RecipeLibrary() { add(App::Current().Resources.Folders.front(), ""); }

RecipeLibrary::RecipeLibrary(const std::vector<std::string>& folders)
{
    for (const std::filesystem::path& root : App::Current().Resources.Folders)
        for (const std::string& folder : folders)
            add(root, folder);
}

void RecipeLibrary::add(const std::filesystem::path& root, const std::string& folder)
{
    for (const std::string& file : Files::ListTree((root / LevelObjectEntry::Folder / folder).string(), "*.template"))
    {
        const std::filesystem::path relative = std::filesystem::path(file).lexically_relative(root);
        const std::string name = relative.stem().string(), path = relative.parent_path().string() + "/" + name;
        // A new name creates a record without an Entry here. The same relative path met again in
        // another data folder is accepted, but a second path with the same file name, such as
        // Crate in two subfolders, throws.
        Placeable& thing = _byName[name];
        if (thing.Entry && thing.Entry->PathUnderResources != path)
            throw std::runtime_error(path + " and " + thing.Entry->PathUnderResources + " need different names");
        thing.Template = App::Current().Resources.Template(path);
        if (!thing.Template)
            throw std::runtime_error(file + " cannot be read");
        const LevelEditorRenameItem* renamed = thing.Template->Find<LevelEditorRenameItem>();
        thing.Entry = std::make_shared<LevelObjectEntry>(
            LevelObjectEntry{renamed ? renamed->DisplayName : name, path, path + ".png"});
    }
}

const Placeable* RecipeLibrary::Find(const std::string& name) const
{
    // The map does not change after construction, so a returned pointer stays valid as long as the
    // library does.
    const auto found = _byName.find(name);
    return found == _byName.end() ? nullptr : &found->second;
}

std::vector<std::string> RecipeLibrary::Names() const
{
    std::vector<std::string> names;
    for (const auto& [name, thing] : _byName)
        names.push_back(name);
    return names;
}

LevelObjectsLibraryManager::Entries RecipeLibrary::Entries() const
{
    LevelObjectsLibraryManager::Entries entries;
    for (const auto& [name, thing] : _byName)
        entries.push_back(thing.Entry);
    std::ranges::sort(entries, {}, [](const auto& entry) { return entry->PathUnderResources; });
    return entries;
}

std::vector<DropdownOptionData> OptionsOf(const CustomInspectorValue& value)
{
    // Components answer only for these kinds; the editor does not ask them about others.
    const bool canHaveOptions =
        dynamic_cast<const CustomInspectorIntValue*>(&value) || dynamic_cast<const CustomInspectorStringValue*>(&value);
    try
    {
        if (canHaveOptions && value.HasADropdown(value.FieldName))
            return value.GetDropdownOptions(value.FieldName);
    }
    catch (const MissingReference&) // it needs a manager that only the game has; numbers will do
    {
    }
    return {};
}

std::string TextOf(const CustomInspectorValue& value)
{
    if (auto* number = dynamic_cast<const CustomInspectorFloatValue*>(&value))
        return ToText(number->Value);
    if (auto* whole = dynamic_cast<const CustomInspectorIntValue*>(&value))
        return ToText(whole->Value);
    if (auto* flag = dynamic_cast<const CustomInspectorBoolValue*>(&value))
        return flag->Value ? "yes" : "no";
    if (auto* colour = dynamic_cast<const CustomInspectorColorValue*>(&value))
        return "#" + colour->Value.Hex();
    // The reference cast throws std::bad_cast for a kind that none of the checks above has
    // handled. A string without a value is written as a pair of quotes with nothing between them.
    return '"' + dynamic_cast<const CustomInspectorStringValue&>(value).Value.value_or("") + '"';
}

} // namespace tarnwick
