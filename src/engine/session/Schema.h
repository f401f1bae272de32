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

/// One property of a type, as it was declared.
struct PropertyInfo
{
    std::string_view Name;
    PropertyKind Kind;
    Sent How;
    bool IsUtf8 = false;
    bool IsElement = false;
    /// Offsets of the value and of the whole property in the object.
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

/// The description of one class of events, states or commands. It is taken from the declarations of its properties when
/// the class is added.
class SchemaType : public std::enable_shared_from_this<SchemaType>
{
public:
    int Id = 0;
    std::string_view Name;
    SchemaKind Kind = SchemaKind::Object;
    RaisedBy MayRaise = RaisedBy::Anyone;
    /// False if the server must not pass the event on from one client to the others, whatever targets the client has
    /// set.
    bool GoesOnToOthers = true;
    /// False if no client pays for the event with its Share, whatever makes the server send it.
    bool IsCharged = true;
    std::vector<PropertyInfo> Properties;
    /// Calls OnEvent if the component listens to this type of event.
    void (*Dispatch)(NetworkEvent& event, Component& to) = nullptr;

    /// Returns -1 if no property has that name.
    int IndexOf(std::string_view property) const;
    /// Indices of the properties that hold transforms.
    const std::vector<int>& Places() const { return _places; }
    /// The number of bits needed for the number of properties.
    int IndexBits() const;

    /// Returns an object of a pooled class, with all values reset.
    Pooled& Take();
    std::unique_ptr<SchemaObject> Make();

    /// Writes the value of a property in its encoding.
    void Write(BitWriter& to, const SchemaObject& object, int property, const TokenClasses& tokens) const;
    /// Reads and checks a value. Throws WireError for invalid data, and clamps numbers to their range.
    void Read(BitReader& from, SchemaObject& object, int property, const TokenClasses& tokens) const;
    void WriteAll(BitWriter& to, const SchemaObject& object, const TokenClasses& tokens) const;
    void ReadAll(BitReader& from, SchemaObject& object, const TokenClasses& tokens) const;
    /// Sets the value to zero, false, empty or null.
    void Reset(SchemaObject& object, int property) const;
    bool IsReset(const SchemaObject& object, int property) const;
    void Copy(const SchemaObject& from, SchemaObject& to, int property) const;
    bool AreSame(const SchemaObject& a, const SchemaObject& b, int property) const;
    bool AreSame(const SchemaObject& a, const SchemaObject& b) const;
    /// Copies the numbers of a float, a vector or a place, which can be smoothed: up to seven. Returns how many there
    /// are.
    int Numbers(const SchemaObject& object, int property, float* into) const;
    void SetNumbers(SchemaObject& object, int property, const float* from) const;
    /// The number of bits that Write needs.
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
    bool _isOpen = false; // true while the first object is created, which registers the properties
    std::vector<std::unique_ptr<Pooled>> _pool;
};

/// All types that the peers of a game share. On the wire, types are identified by their ids.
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
            throw std::logic_error(std::string(detail::ClassName<T>()) + " has the same id as " +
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
            if constexpr (requires { T::IsCharged; })
                type.IsCharged = T::IsCharged;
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
    /// Throws if the type has not been added.
    SchemaType& At(int id) const;
    /// Returns null if there is no such type.
    SchemaType* Find(int id) const;
    SchemaType* Find(std::string_view name) const;
    const std::vector<std::shared_ptr<SchemaType>>& All() const { return _types; }
    /// Lists every type and property with its encoding, one per line.
    std::string Print() const;

private:
    std::shared_ptr<SchemaType>& place(int id);
    void describe(SchemaType& type);
    std::vector<std::shared_ptr<SchemaType>> _types; // by id
};

} // namespace tarnwick
