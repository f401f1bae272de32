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

/// Marks a field that levels store and their authors can edit, or a method that the inspector shows as a button.
struct IncludeInLevelEditor
{
    /// Limits for the inspector. Values stored in levels may exceed them.
    std::optional<float> MinValue, MaxValue;
    /// Stored and applied, but never shown.
    bool IsHiddenField = false;
    /// Shown only in the developers' own tools.
    bool IsHiddenFromNonDevEditor = false;
    /// If true, other fields are shown or hidden depending on its value.
    bool ChangesFieldVisibility = false;
    bool DisableValidation = false;
    /// If true, keyframes of a level's animations may change it. A button with this flag is shown only while an
    /// animation is edited.
    bool CanBeAnimated = false;

    bool HasMinValue() const { return MinValue.has_value(); }
    bool HasMaxValue() const { return MaxValue.has_value(); }
};

/// Marks a method that keyframes of a level's animations may call.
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
    /// Copied with its object, but never stored in a file.
    bool RunTimeOnly = false;
    /// If true, numbers outside the range are an error when they are loaded.
    bool HasRange = false;
    double Lowest = 0, Highest = 0;

    /// If true, animation clips may change it.
    bool Animatable = false;
    /// Set if levels store the field and their editor shows it.
    std::optional<IncludeInLevelEditor> InLevelEditor;

    void* In(void* object) const { return static_cast<char*>(object) + Offset; }
    const void* In(const void* object) const { return static_cast<const char*>(object) + Offset; }
    /// The value itself, or null if it has another type.
    template <class T>
    T* As(void* object) const
    {
        return Type->Key == KeyOf<T>() ? static_cast<T*>(In(object)) : nullptr;
    }
};

/// A method that data can call by name, with at most one constant argument.
struct MethodInfo
{
    using Caller = std::function<void(Types& types, void* object, const Node& argument)>;

    std::string_view Name;
    /// Null if the method has no argument.
    const ValueType* Argument = nullptr;
    /// Calls the method. Throws DataError if the argument has the wrong kind.
    Caller Call;
    bool ClipsMayCall = false;
    std::optional<IncludeInLevelEditor> InLevelEditor;
    std::optional<CallFromAnimation> FromAnimation;
};

/// The description of one class.
class TypeInfo
{
public:
    std::string Name;
    TypeKey Key = nullptr;
    /// The described base class, and the offset of that part in this class.
    const TypeInfo* Base = nullptr;
    ptrdiff_t BaseOffset = 0;
    /// Inherited ones first, each in order of declaration. Offsets are relative to this class.
    std::vector<FieldInfo> Fields;
    std::vector<MethodInfo> Methods;
    /// Creates an object with its constructor's values and returns the complete object. Null for abstract classes.
    void* (*Make)() = nullptr;
    void (*Delete)(void*) = nullptr;
    /// Runs after the fields have been read from a file. For a template it runs once, not for each copy.
    std::function<void(void*)> AfterReading;
    /// Lower ones start first: managers 0, the game's start-up 10, sections, zones and enemies 20, the rest 100.
    int StartStage = 100;

    /// For components: creates one, and the set of callbacks that the class overrides.
    void* (*MakeComponent)() = nullptr;
    uint32_t Callbacks = 0;

    // For TypeOf. That template is compiled for every class, so most of the work is done here.
    /// Inherits all fields and methods of a base class, which is located at `offset` in this one.
    void DeriveFrom(const TypeInfo& base, ptrdiff_t offset);
    FieldInfo& AddField(std::string_view name, const ValueType& type, ptrdiff_t offset);
    /// Replaces an inherited method with the same name.
    MethodInfo& AddMethod(std::string_view name, const ValueType* argument, MethodInfo::Caller call);

    const FieldInfo* FindField(std::string_view name) const;
    const MethodInfo* FindMethod(std::string_view name) const;
    /// True for this class and for those that it derives from.
    bool Is(const TypeInfo& other) const;
    /// Returns `object` as one of its described base classes, or null if `to` is not one.
    void* Cast(void* object, const TypeInfo& to) const;

    /// Returns a component of this class as the class or interface `key`, or null. The offset is cached on first use.
    /// `ask` is called to find it, and returns the component's address as that class, or null.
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

/// The described types of one App. Each source folder has a function that adds its own.
class Types
{
public:
    Types();
    ~Types();
    Types(const Types&) = delete;

    /// Makes types available by name to scenes, templates and records.
    template <class... T>
    void Add()
    {
        (list(&change<T>()), ...);
    }
    /// Returns the description of a type, which is created on first use.
    template <class T>
    const TypeInfo& Of()
    {
        return change<T>();
    }
    /// Returns the type with that name, or null. Finds only types that were added.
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
