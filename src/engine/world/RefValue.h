#pragma once
#include "engine/describe/Values.h"
#include "engine/world/Object.h"

namespace tarnwick
{

/// Reads references in scene and template files.
///   "Arm/Hand"         the nearest node with that name or path in this file; see docs/scenes.md
///   "."                the component's own object
///   "@effects/Dust"    a template; "@effects/Dust#Smoke" is a node inside it
/// A reference to a component means the first component of a matching type on that node.
class ReferenceReader : public Reader
{
public:
    using Reader::Reader;
    /// `fill` is called with the node's object once the whole tree exists. It returns false if the object has no such
    /// component.
    virtual void Refer(const Node& at, std::string text, std::function<bool(Object&)> fill) = 0;
};

template <class T>
struct ValueOps<Ref<T>>
{
    static constexpr ValueKind Kind = ValueKind::Reference;

    static void Read(Reader& reader, const Node& node, Ref<T>& into)
    {
        if (node.IsNone())
        {
            into = nullptr;
            return;
        }
        auto* tree = dynamic_cast<ReferenceReader*>(&reader);
        if (!tree)
            reader.Fail(node, "objects cannot be referred to here");
        tree->Refer(node, reader.Expect(node, Node::Kind::Text).Text(),
                    [&into](Object& object)
                    {
                        if constexpr (std::is_same_v<T, Object>)
                            into = object;
                        else
                        {
                            T* found = object.Find<T>();
                            if (!found)
                                return false;
                            into = found;
                        }
                        return true;
                    });
    }
    static Node Write(Writer&, const Ref<T>&) { return Node(); }
    static void Copy(Copier&, const Ref<T>& from, Ref<T>& to)
    {
        T* target = from.Get();
        Living* copy = target ? copyOf(target) : nullptr;
        if (!copy)
            to = from;
        else if constexpr (std::is_base_of_v<Living, T>)
            to = static_cast<T*>(copy);
        else
            to = dynamic_cast<T*>(copy);
    }
    static std::string Tag(Types&) { return "Reference, Tarnwick"; }

private:
    static Living* copyOf(T* target)
    {
        const Living* living;
        if constexpr (std::is_base_of_v<Living, T>)
            living = target;
        else
            living = dynamic_cast<const Living*>(target);
        Life* life = living ? living->LifeIfAny() : nullptr;
        return life ? life->Copy : nullptr;
    }
};

} // namespace tarnwick
