#pragma once
#include "engine/world/App.h"
#include <set>

namespace tarnwick
{

/// Makes object trees out of scene and template files. Nothing in them has run yet.
///
/// A node: { "name", "tag", "layer", "active", "position", "rotation" (angles, or four numbers), "scale", "components":
/// [ { "Type": { fields } } ], "children": [ nodes ] }. With "template" it begins as a copy of that template, and the
/// rest changes the copy: a component entry configures the copy's component of that type, a child entry the copy's
/// child of that name; "new": true in a child, or "$new": true among a component's fields, adds another one instead.
/// "swap": [A, B] beside "template" builds that template anew, on B where it or what it begins as begins as A.
/// "kinds": { "Type": "Derived" } beside it builds it anew with a component of a derived type on its root.
/// Templates may refer to one another in a circle, but none may begin as a copy of one that leads back to it.
/// "$enabled": false among a component's fields switches it off.
/// Hooks run last, when all references are there. A mistake is logged with file and line, and the rest is read.
class TreeReader : public ReferenceReader
{
public:
    TreeReader(App& app, std::string file);

    /// The root of a template, or null when it says nothing usable.
    Object* ReadTemplate(const Node& tree);
    /// { "objects": [ nodes ] }
    std::vector<Object*> ReadScene(const Node& tree);
    /// A record that is a file of its own; it may refer to templates.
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
    /// Runs `read`; what fails in it is logged and left out.
    template <class Read>
    void attempt(const Node& at, Read read);
    /// Fails when there is none, or when it is being read itself.
    Object& nested(const Node& path);
    /// What a node with "template" begins as.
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
