/*
 * Builds and searches the descriptions that let other code reach the members of a class by name. A
 * new entry gets its key and provisional name from make, is filled through DeriveFrom, AddField
 * and AddMethod, and becomes findable by name once list has run. DeriveFrom copies the inherited
 * members with shifted offsets, so FindField and FindMethod need not walk the chain of bases,
 * while Is and Cast do.
 */
#include "engine/describe/Types.h"

namespace tarnwick
{

// Call this before adding own members, because it overwrites Fields and Methods. Offsets become
// relative to the derived class: with the base at 16, its field at 8 ends up at 24.
void TypeInfo::DeriveFrom(const TypeInfo& base, ptrdiff_t offset)
{
    Base = &base;
    BaseOffset = offset;
    Fields = base.Fields;
    for (FieldInfo& field : Fields)
        field.Offset += offset;
    Methods = base.Methods;
    // An inherited caller expects a pointer to the base part, so each one is wrapped to shift the
    // object first. With several levels the wrappers nest, and their shifts add up.
    for (MethodInfo& method : Methods)
        method.Call = [call = method.Call, offset](Types& types, void* o, const Node& argument)
        { call(types, static_cast<char*>(o) + offset, argument); };
    if (base.AfterReading)
        AfterReading = [call = base.AfterReading, offset](void* o) { call(static_cast<char*>(o) + offset); };
}

// The reference points into a vector, so it is valid only until the next field is added.
FieldInfo& TypeInfo::AddField(std::string_view name, const ValueType& type, ptrdiff_t offset)
{
    return Fields.emplace_back(FieldInfo{.Name = name, .Type = &type, .Offset = offset});
}

MethodInfo& TypeInfo::AddMethod(std::string_view name, const ValueType* argument, MethodInfo::Caller call)
{
    std::erase_if(Methods, [&](const MethodInfo& method) { return method.Name == name; });
    return Methods.emplace_back(MethodInfo{.Name = name, .Argument = argument, .Call = std::move(call)});
}

const FieldInfo* TypeInfo::FindField(std::string_view name) const
{
    for (size_t i = Fields.size(); i-- > 0;) // a derived class's own field hides an inherited one
        if (Fields[i].Name == name)
            return &Fields[i];
    return nullptr;
}

const MethodInfo* TypeInfo::FindMethod(std::string_view name) const
{
    for (const MethodInfo& method : Methods)
        if (method.Name == name)
            return &method;
    return nullptr;
}

bool TypeInfo::Is(const TypeInfo& other) const
{
    for (const TypeInfo* type = this; type; type = type->Base)
        if (type == &other)
            return true;
    return false;
}

// Adds one BaseOffset per step up the chain, so the result is the address of that base part and
// may differ from `object`.
void* TypeInfo::Cast(void* object, const TypeInfo& to) const
{
    for (const TypeInfo* type = this; type; type = type->Base)
    {
        if (type == &to)
            return object;
        object = static_cast<char*>(object) + type->BaseOffset;
    }
    return nullptr;
}

Types::Types() = default;
Types::~Types() = default;

const TypeInfo* Types::Find(std::string_view name) const
{
    auto found = _byName.find(name);
    return found == _byName.end() ? nullptr : found->second;
}

TypeInfo* Types::find(TypeKey key) const
{
    auto found = _byKey.find(key);
    return found == _byKey.end() ? nullptr : found->second;
}

// The entry is in _byKey before the class's Describe runs, so a description that leads back to its
// own type finds this entry instead of recursing. The deque keeps the address stable while more
// types are added.
TypeInfo& Types::make(TypeKey key, std::string_view name)
{
    TypeInfo& info = _all.emplace_back();
    info.Key = key;
    info.Name = name;
    _byKey[key] = &info;
    return info;
}

// The map's key is a view of type->Name, so the name must not change afterwards. Adding the same
// type again does nothing.
void Types::list(TypeInfo* type)
{
    auto [place, isNew] = _byName.try_emplace(type->Name, type);
    if (!isNew && place->second != type)
        throw std::logic_error("two described types have the name " + type->Name);
}

} // namespace tarnwick
