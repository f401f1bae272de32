#pragma once
#include <compare>
#include <cstdint>
#include <functional>
#include <string>

namespace tarnwick
{

/// Identifies a replicated entity on every peer. Zero means none, and is valid wherever an id is expected ("no
/// attacker").
struct NetworkId
{
    uint32_t Connection = 0;
    uint32_t Entity = 0;

    constexpr NetworkId() = default;
    constexpr NetworkId(uint32_t connection, uint32_t entity) : Connection(connection), Entity(entity) {}
    /// Both numbers in one. The lower half is the entity's.
    constexpr explicit NetworkId(uint64_t value)
        : Connection(static_cast<uint32_t>(value >> 32)), Entity(static_cast<uint32_t>(value))
    {
    }
    constexpr uint64_t Value() const { return static_cast<uint64_t>(Connection) << 32 | Entity; }

    constexpr bool IsNone() const { return Connection == 0 && Entity == 0; }
    constexpr explicit operator bool() const { return !IsNone(); }
    constexpr auto operator<=>(const NetworkId&) const = default;
};

inline std::string ToText(NetworkId id) { return std::to_string(id.Connection) + ":" + std::to_string(id.Entity); }

} // namespace tarnwick

template <>
struct std::hash<tarnwick::NetworkId>
{
    size_t operator()(tarnwick::NetworkId id) const { return std::hash<uint64_t>()(id.Value()); }
};
