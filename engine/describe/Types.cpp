#include "engine/describe/Types.h"

namespace tarnwick
{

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

const TypeInfo* Types::Find(std::string_view name) const
{
    auto found = _byName.find(name);
    return found == _byName.end() ? nullptr : found->second;
}

const TypeInfo* Types::Find(TypeKey key) const
{
    auto found = _byKey.find(key);
    return found == _byKey.end() ? nullptr : found->second;
}

TypeInfo& Types::make(TypeKey key)
{
    TypeInfo& info = _all.emplace_back();
    info.Key = key;
    _byKey[key] = &info;
    return info;
}

void Types::list(TypeInfo* type)
{
    auto [place, isNew] = _byName.try_emplace(type->Name, type);
    if (!isNew && place->second != type)
        throw std::logic_error("two described types are called " + type->Name);
}

} // namespace tarnwick
