#pragma once
#include "engine/world/App.h"
#include <set>

namespace tarnwick
{

/// Creates object trees from scene and template files. None of their callbacks has run yet.
///
/// A node: { "name", "tag", "layer", "active", "position", "rotation" (angles, or four numbers), "scale", "components":
/// [ { "Type": { fields } } ], "children": [ nodes ] }. A node with "template" starts as a copy of that template, and
/// its other entries change the copy: a component entry configures the copy's component of that type, a child entry the
/// copy's child with that name. "new": true in a child, or "$new": true among a component's fields, adds another one
/// instead.
/// "swap": [A, B] beside "template" builds that template again with its base template A replaced by B, even if A is
/// only the base of its base.
/// "kinds": { "Type": "Derived" } beside "template" builds it again with a component of the derived type on its root.
/// Templates may refer to each other in a circle, but no template may contain itself, directly or indirectly.
/// "$enabled": false among a component's fields disables it.
/// Hooks run last, when all references are set. A mistake is logged with its file and line, and the rest is still read.
class TreeReader : public ReferenceReader
{
public:
    TreeReader(App& app, std::string file);

    /// Returns the root of the template.
    Object* ReadTemplate(const Node& tree);
    /// { "objects": [ nodes ] }
    std::vector<Object*> ReadScene(const Node& tree);
    /// Reads a record that has its own file. It may refer to templates.
    void ReadAlone(const TypeInfo& type, const Node& tree, void* into);

    std::shared_ptr<Asset> FindAsset(TypeKey kind, const std::string& path, const Node& at) override;
    void Refer(const Node& at, std::string text, std::function<bool(Object&)> fill) override;
    void FieldFailed(const DataError& error) override;
    void Finish(const TypeInfo& type, void* object, const Node& at) override;

private:
    struct Reference
    {
        int Line;
        std::string Text;
        Object* From;
        std::function<bool(Object&)> Fill;
    };
    struct Hook
    {
        const TypeInfo* Type;
        void* Object;
        int Line;
    };
    Object& readNode(const Node& node, Object* parent, Object* existing);
    void readComponents(const Node& list, Object& object, bool changesCopy);
    void readChildren(const Node& list, Object& object, bool changesCopy);
    /// Runs `read`. If it fails, the error is logged and that part is left out.
    template <class Read>
    void attempt(const Node& at, Read read);
    /// Returns the template at `path`. Fails if there is none or if it is still being read.
    Object& nested(const Node& path);
    /// Returns the copy that a node with "template" starts as.
    Object& copyOf(const Node& path, const Node* swap, const Node* kinds);
    void resolve(const std::vector<Object*>& roots);
    Object* find(const std::vector<Object*>& roots, const Reference& reference);

    App& _app;
    Object* _current = nullptr;
    const Node* _swapAtRoot = nullptr;
    const Node* _kindsAtRoot = nullptr;
    std::vector<Reference> _references;
    std::vector<Hook> _hooks;
    std::set<const Component*> _configured;
};

} // namespace tarnwick
