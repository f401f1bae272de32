#pragma once
#include "engine/describe/Types.h"
#include "engine/describe/Values.h"
#include <bit>

namespace tarnwick
{

/// Options of a field. Returned by TypeOf::Field, so that one line can describe the whole field.
class FieldOf
{
public:
    explicit FieldOf(FieldInfo& field) : _field(field) {}

    /// A number outside the range is an error when it is loaded.
    FieldOf& Range(double lowest, double highest)
    {
        _field.HasRange = true, _field.Lowest = lowest, _field.Highest = highest;
        return *this;
    }
    FieldOf& AtLeast(double lowest) { return Range(lowest, 3.4e38); }
    FieldOf& RunTimeOnly() { return with(&FieldInfo::RunTimeOnly); }
    FieldOf& Animatable() { return with(&FieldInfo::Animatable); }
    /// For fields of type float, int, bool, text or colour: `.IncludeInLevelEditor({.MinValue = 0, .CanBeAnimated =
    /// true})`.
    FieldOf& IncludeInLevelEditor(const tarnwick::IncludeInLevelEditor& tag = {})
    {
        _field.InLevelEditor = tag;
        return *this;
    }

private:
    FieldOf& with(bool FieldInfo::*flag)
    {
        _field.*flag = true;
        return *this;
    }
    FieldInfo& _field;
};

/// Options of a method: who may call it by name. Returned by TypeOf::Method.
class MethodOf
{
public:
    explicit MethodOf(MethodInfo& method) : _method(method) {}
    MethodOf& ClipsMayCall() { return with(&MethodInfo::ClipsMayCall); }
    // Both are only for methods without arguments.
    MethodOf& IncludeInLevelEditor(const tarnwick::IncludeInLevelEditor& tag = {})
    {
        _method.InLevelEditor = tag;
        return *this;
    }
    MethodOf& CallFromAnimation(const tarnwick::CallFromAnimation& tag = {})
    {
        _method.FromAnimation = tag;
        return *this;
    }

private:
    MethodOf& with(bool MethodInfo::*flag)
    {
        _method.*flag = true;
        return *this;
    }
    MethodInfo& _method;
};

/// Passed to a class's `static void Describe(TypeOf<T>& type)`. That function names the class's fields and methods once
/// for all users: scene and template files, saves, levels, clips and controls.
template <class T>
class TypeOf
{
public:
    TypeOf(Types& types, TypeInfo& info) : _types(types), _info(info) {}

    /// If the class derives from another described class, call this first.
    template <class B>
    TypeOf& Base()
    {
        const TypeInfo& base = _types.Of<B>();
        T* const some = reinterpret_cast<T*>(0x10000);
        ptrdiff_t offset = reinterpret_cast<char*>(static_cast<B*>(some)) - reinterpret_cast<char*>(some);
        _info.DeriveFrom(base, offset);
        if constexpr (!requires { T::StartStage; })
            _info.StartStage = base.StartStage;
        return *this;
    }
    /// Sets the name used in files, if it is not the class's own: "Cubelith.CubelithPoint", "Outer+Inner".
    TypeOf& StoredAs(std::string name)
    {
        _info.Name = std::move(name);
        return *this;
    }
    template <class M, class C>
    FieldOf Field(std::string_view name, M C::*member)
    {
        M T::*own = member;
        return FieldOf(_info.AddField(name, ValueTypeOf<M>, std::bit_cast<ptrdiff_t>(own)));
    }
    template <class R, class C>
    MethodOf Method(std::string_view name, R (C::*method)())
    {
        return add(name, nullptr,
                   [method](Types&, void* object, const Node&) { (static_cast<T*>(object)->*method)(); });
    }
    template <class R, class C, class A>
    MethodOf Method(std::string_view name, R (C::*method)(A))
    {
        using Value = std::remove_cvref_t<A>;
        return add(name, &ValueTypeOf<Value>,
                   [method](Types& types, void* object, const Node& argument)
                   {
                       Reader reader(types);
                       Value value{};
                       ValueOps<Value>::Read(reader, argument, value);
                       (static_cast<T*>(object)->*method)(value);
                   });
    }
    /// Calls `method` after the fields have been read from a file. For a template it is called once, not for each copy.
    TypeOf& AfterReading(void (T::*method)())
    {
        _info.AfterReading = [before = _info.AfterReading, method](void* object)
        {
            if (before)
                before(object);
            (static_cast<T*>(object)->*method)();
        };
        return *this;
    }
    /// Components with a lower stage run their OnStarted first: managers 0, the game's start-up 10, zones, sections and
    /// enemies 20, the rest 100. A base class can set it for all derived classes: `static constexpr int StartStage =
    /// 0;`.
    TypeOf& StartStage(int stage)
    {
        _info.StartStage = stage;
        return *this;
    }

private:
    MethodOf add(std::string_view name, const ValueType* argument, MethodInfo::Caller call)
    {
        return MethodOf(_info.AddMethod(name, argument, std::move(call)));
    }
    Types& _types;
    TypeInfo& _info;
};

namespace detail
{
template <class B>
struct Described
{
    using Class = B;
};
template <class B>
Described<B> DescribedBy(void (*)(TypeOf<B>&));
} // namespace detail

template <class T>
TypeInfo& Types::change()
{
    if (TypeInfo* known = find(KeyOf<T>()))
        return *known;
    TypeInfo& info = make(KeyOf<T>(), detail::ClassName<T>());
    if constexpr (requires { info.StartStage = T::StartStage; })
        info.StartStage = T::StartStage;
    TypeOf<T> type(*this, info);
    if constexpr (requires { T::Describe(type); })
        T::Describe(type);
    else if constexpr (requires { detail::DescribedBy(&T::Describe); })
        // The class inherits Describe and adds nothing to its base class.
        type.template Base<typename decltype(detail::DescribedBy(&T::Describe))::Class>();
    if constexpr (std::is_default_constructible_v<T> && !std::is_abstract_v<T>)
    {
        info.Make = []() -> void* { return new T(); };
        info.Delete = [](void* object) { delete static_cast<T*>(object); };
    }
    if constexpr (requires { T::template DescribeComponent<T>(info); })
        T::template DescribeComponent<T>(info);
    return info;
}

} // namespace tarnwick
