#pragma once
#include "engine/describe/Value.h"
#include <array>
#include <deque>
#include <functional>
#include <optional>
#include <stdexcept>
#include <unordered_map>

namespace tarnwick
{

/// Marks a field as a value that levels store and their authors edit, or a method as a button of the inspector.
struct IncludeInLevelEditor
{
    /// Offered to the inspector; what a level holds is not held to them.
    std::optional<float> MinValue, MaxValue;
    /// Stored and applied, but never shown.
    bool IsHiddenField = false;
    /// Shown in the authors' own tools only.
    bool IsHiddenFromNonDevEditor = false;
    /// Others are shown or hidden by it.
    bool ChangesFieldVisibility = false;
    bool DisableValidation = false;
    /// Keys of a level's animations may drive it. A button is shown only while one is edited.
    bool CanBeAnimated = false;

    bool HasMinValue() const { return MinValue.has_value(); }
    bool HasMaxValue() const { return MaxValue.has_value(); }
};

/// Marks a method that keys of a level's animations may call.
struct CallFromAnimation
{
    bool AllowCallingInLevelEditor = false;
};

/// One member of a described type.
struct FieldInfo
{
    std::string_view Name;
    const ValueType* Type = nullptr;
    ptrdiff_t Offset = 0;
    /// Copied with its object but never in a file.
    bool RunTimeOnly = false;
    /// Numbers outside are an error when they load.
    bool HasRange = false;
    double Lowest = 0, Highest = 0;

    /// Clips may drive it.
    bool Animatable = false;
    /// Set for what levels store and their editor shows.
    std::optional<IncludeInLevelEditor> InLevelEditor;

    void* In(void* object) const { return static_cast<char*>(object) + Offset; }
    const void* In(const void* object) const { return static_cast<const char*>(object) + Offset; }
    /// The value itself; null when it is of another type.
    template <class T>
    T* As(void* object) const
    {
        return Type->Key == KeyOf<T>() ? static_cast<T*>(In(object)) : nullptr;
    }
};

/// A method that data can call by name, with one constant argument at the most.
struct MethodInfo
{
    using Caller = std::function<void(Types& types, void* object, const Node& argument)>;

    std::string_view Name;
    /// Null for a method without argument.
    const ValueType* Argument = nullptr;
    /// Calls it; an argument of the wrong kind throws DataError.
    Caller Call;
    bool ClipsMayCall = false;
    std::optional<IncludeInLevelEditor> InLevelEditor;
    std::optional<CallFromAnimation> FromAnimation;
};

/// What is known of one described class.
class TypeInfo
{
public:
    std::string Name;
    TypeKey Key = nullptr;
    /// The described class it derives from, and where that part lies in it.
    const TypeInfo* Base = nullptr;
    ptrdiff_t BaseOffset = 0;
    /// Inherited ones first, each in declared order. Offsets count from this class.
    std::vector<FieldInfo> Fields;
    std::vector<MethodInfo> Methods;
    /// Makes one with its constructor's values; none for abstract classes. Returns the object itself.
    void* (*Make)() = nullptr;
    void (*Delete)(void*) = nullptr;
    /// Runs after fields were read from a file; for a template once, not for its copies.
    std::function<void(void*)> AfterReading;
    /// Lower ones start first: managers 0, the game's start-up 10, sections, zones and enemies 20, the rest 100.
    int StartStage = 100;

    /// For components: makes one, and which callbacks the class overrides.
    void* (*MakeComponent)() = nullptr;
    uint32_t Callbacks = 0;

    // For TypeOf, which is made anew for every class and so does as little as it can itself.
    /// Takes over all fields and methods of a class that lies at `offset` in this one.
    void DeriveFrom(const TypeInfo& base, ptrdiff_t offset);
    FieldInfo& AddField(std::string_view name, const ValueType& type, ptrdiff_t offset);
    /// It replaces an inherited one of that name.
    MethodInfo& AddMethod(std::string_view name, const ValueType* argument, MethodInfo::Caller call);

    const FieldInfo* FindField(std::string_view name) const;
    const MethodInfo* FindMethod(std::string_view name) const;
    /// This class or one that it derives from.
    bool Is(const TypeInfo& other) const;
    /// The part of `object` that a described base class is; null when it is none.
    void* Cast(void* object, const TypeInfo& to) const;

    /// Where in a component of this class the class or interface `key` lies; learnt at the first question.
    /// `ask` answers for one object: its address seen as that class, or null.
    template <class Ask>
    void* Seen(void* component, TypeKey key, Ask&& ask) const
    {
        size_t slot = (reinterpret_cast<uintptr_t>(key) * 0x9E3779B1u >> 7) % _seen.size();
        Sight& sight = _seen[slot];
        if (sight.Key != key)
        {
            void* as = ask();
            sight = {key, as ? static_cast<char*>(as) - static_cast<char*>(component) : NotThere};
        }
        return sight.Offset == NotThere ? nullptr : static_cast<char*>(component) + sight.Offset;
    }

private:
    static constexpr ptrdiff_t NotThere = PTRDIFF_MIN;
    struct Sight
    {
        TypeKey Key = nullptr;
        ptrdiff_t Offset = NotThere;
    };
    mutable std::array<Sight, 64> _seen;
};

/// The described types of one App. Each folder of the house has a function that adds its own.
class Types
{
public:
    Types();
    ~Types();
    Types(const Types&) = delete;

    /// Makes them known by name to scenes, templates and records.
    template <class... T>
    void Add()
    {
        (list(&change<T>()), ...);
    }
    /// Describes the type at the first question.
    template <class T>
    const TypeInfo& Of()
    {
        return change<T>();
    }
    /// The type of that name, or null. Only added ones are found.
    const TypeInfo* Find(std::string_view name) const;
    const TypeInfo* Find(TypeKey key) const { return find(key); }
    const std::deque<TypeInfo>& All() const { return _all; }

private:
    template <class T>
    TypeInfo& change();
    TypeInfo* find(TypeKey key) const;
    TypeInfo& make(TypeKey key, std::string_view name);
    void list(TypeInfo* type);

    std::deque<TypeInfo> _all;
    std::unordered_map<TypeKey, TypeInfo*> _byKey;
    std::unordered_map<std::string_view, TypeInfo*> _byName;
};

} // namespace tarnwick
