#pragma once
#include "engine/world/App.h"

/// Functions that search and edit object trees.
namespace tarnwick::TransformUtils
{

inline void DestroyAllChildren(Object& parent) { parent.DestroyChildren(); }
inline void HideAllChildren(Object& parent)
{
    for (Object* child : std::vector<Object*>(parent.Children().begin(), parent.Children().end()))
        child->SetActive(false);
}
inline void ShowAllChildren(Object& parent)
{
    for (Object* child : std::vector<Object*>(parent.Children().begin(), parent.Children().end()))
        child->SetActive(true);
}
/// `layer` is a number, not a mask.
inline void ChangeLayersRecursively(Object& root, int layer) { root.SetLayerBelow(layer); }
/// Returns the root and everything below it, depth first.
inline std::vector<Object*> GetAllChildrenRecursive(Object& root)
{
    std::vector<Object*> all;
    root.Walk([&](Object& object) { return all.push_back(&object), true; });
    return all;
}
/// Searches depth first, including the root.
inline Found<Object> FindChildRecursive(Object& root, std::string_view childName) { return root.FindNamed(childName); }
/// An object is not its own parent. A null parent counts as the parent of everything.
inline bool IsParentOf(const Object& child, const Object* parent)
{
    return !parent || (&child != parent && child.IsBelow(*parent));
}
/// Searches the loaded scenes, including disabled components.
template <class T>
std::vector<T*> FindObjectsOfTypeAll()
{
    return App::Current().World.All<T>(Look::Everywhere);
}
/// Returns the first match breadth first, including disabled components.
template <class T>
Found<T> GetShallowestChildComponent(const Object& root)
{
    return root.FindNearestBelow<T>(Look::Everywhere);
}

} // namespace tarnwick::TransformUtils
