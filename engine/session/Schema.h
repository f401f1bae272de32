#pragma once
#include "engine/session/Command.h"
#include "engine/session/Event.h"
#include "engine/session/State.h"
#include "engine/session/Token.h"
#include "engine/world/Component.h"

namespace tarnwick
{

enum class SchemaKind : uint8_t
{
    Command,
    GlobalEvent,
    EntityEvent,
    State,
    Object,
    CommandData
};

/// One property of a type, as its declaration says it.
struct PropertyInfo
{
    std::string_view Name;
    PropertyKind Kind;
    Sent How;
    bool IsUtf8 = false;
    bool IsElement = false;
    /// Where its value lies in the object, and the property itself.
    uint32_t Offset = 0, Whole = 0;
    const std::type_info* TokenClass = nullptr;
    std::string_view TokenName = {};

    template <class T>
    T& In(SchemaObject& object) const
    {
        return *reinterpret_cast<T*>(reinterpret_cast<char*>(&object) + Offset);
    }
    template <class T>
    const T& In(const SchemaObject& object) const
    {
        return *reinterpret_cast<const T*>(reinterpret_cast<const char*>(&object) + Offset);
    }
};

/// What is known of one class of events, states or commands. Read off the declarations of its properties when the class
/// is added.
class SchemaType : public std::enable_shared_from_this<SchemaType>
{
public:
    int Id = 0;
    std::string_view Name;
    SchemaKind Kind = SchemaKind::Object;
    RaisedBy MayRaise = RaisedBy::Anyone;
    /// False for an event by which clients speak to their server alone, whatever targets one of them names.
    bool GoesOnToOthers = true;
    std::vector<PropertyInfo> Properties;
    /// Calls OnEvent when the component listens to this type of event.
    void (*Dispatch)(NetworkEvent& event, Component& to) = nullptr;

    /// -1 when there is none of that name.
    int IndexOf(std::string_view property) const;
    /// Indices of the transforms.
    const std::vector<int>& Places() const { return _places; }
    /// The fewest that hold the number of properties.
    int IndexBits() const;

    /// One of a pooled class, with all values at zero.
    Pooled& Take();
    std::unique_ptr<SchemaObject> Make();

    /// Writes the value in its encoding.
    void Write(BitWriter& to, const SchemaObject& object, int property, const TokenClasses& tokens) const;
    /// Reads and judges it: throws WireError for what makes no sense, brings numbers into their range.
    void Read(BitReader& from, SchemaObject& object, int property, const TokenClasses& tokens) const;
    void WriteAll(BitWriter& to, const SchemaObject& object, const TokenClasses& tokens) const;
    void ReadAll(BitReader& from, SchemaObject& object, const TokenClasses& tokens) const;
    /// Zero, false, empty, none.
    void Reset(SchemaObject& object, int property) const;
    bool IsReset(const SchemaObject& object, int property) const;
    void Copy(const SchemaObject& from, SchemaObject& to, int property) const;
    bool AreSame(const SchemaObject& a, const SchemaObject& b, int property) const;
    bool AreSame(const SchemaObject& a, const SchemaObject& b) const;
    /// The numbers of a float, a vector or a place, up to seven: what can be smoothed. Returns how many.
    int Numbers(const SchemaObject& object, int property, float* into) const;
    void SetNumbers(SchemaObject& object, int property, const float* from) const;
    /// The bits that Write would take.
    int BitsOf(const SchemaObject& object, int property, const TokenClasses& tokens) const;
    std::string Print(const SchemaObject& object, int property) const;

private:
    friend class Schema;
    friend class SchemaObject;
    friend class Property;
    friend class Command;
    friend void DropHold(Pooled& pooled);

    SchemaObject* (*_make)() = nullptr;
    class Schema* _schema = nullptr;
    std::vector<int> _places;
    bool _isOpen = false; // the first object is being made, and names its properties
    std::vector<std::unique_ptr<Pooled>> _pool;
};

/// All types that the peers of a game share. Their ids are what travels.
class Schema
{
public:
    template <class... T>
    void Add()
    {
        (Of<T>(), ...);
    }
    template <class T>
    SchemaType& Of()
    {
        std::shared_ptr<SchemaType>& known = place(T::TypeId);
        if (known && known->Name != detail::ClassName<T>())
            throw std::logic_error(std::string(detail::ClassName<T>()) + " has the number of " +
                                   std::string(known->Name));
        if (known)
            return *known;
        SchemaType& type = *(known = std::make_shared<SchemaType>());
        type.Id = T::TypeId;
        type.Name = detail::ClassName<T>();
        type._make = []() -> SchemaObject* { return new T(); };
        if constexpr (std::is_base_of_v<NetworkEvent, T>)
        {
            type.MayRaise = T::MayRaise;
            if constexpr (requires { T::GoesOnToOthers; })
                type.GoesOnToOthers = T::GoesOnToOthers;
            type.Kind = T::MayRaise == RaisedBy::Owner ? SchemaKind::EntityEvent : SchemaKind::GlobalEvent;
            type.Dispatch = [](NetworkEvent& event, Component& to)
            {
                if (auto* listener = to.As<Listener<T>>())
                    listener->OnEvent(static_cast<T&>(event));
            };
        }
        else if constexpr (std::is_base_of_v<Command, T>)
        {
            type.Kind = SchemaKind::Command;
            Add<typename T::InputType, typename T::ResultType, typename T::LocalResultType>();
        }
        else if constexpr (std::is_base_of_v<State, T>)
            type.Kind = SchemaKind::State;
        else if constexpr (std::is_base_of_v<CommandData, T>)
            type.Kind = SchemaKind::CommandData;
        describe(type);
        return type;
    }
    /// Throws when it was not added.
    SchemaType& At(int id) const;
    /// Null when there is none.
    SchemaType* Find(int id) const;
    SchemaType* Find(std::string_view name) const;
    const std::vector<std::shared_ptr<SchemaType>>& All() const { return _types; }
    /// Every type and property with its encoding, a line each.
    std::string Print() const;

private:
    std::shared_ptr<SchemaType>& place(int id);
    void describe(SchemaType& type);
    std::vector<std::shared_ptr<SchemaType>> _types; // by id
};

} // namespace tarnwick
