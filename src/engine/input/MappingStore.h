#pragma once
#include <string>

namespace tarnwick
{

struct ControlMap;
class InputPlayer;

/// Stores the players' mappings as texts by key. The store neither interprets nor changes them. To provide a store,
/// implement the four operations in a component.
class MappingStore
{
public:
    virtual ~MappingStore() = default;
    virtual void SetString(const std::string& key, const std::string& text) = 0;
    /// Called only for keys that exist.
    virtual std::string GetString(const std::string& key) = 0;
    virtual bool HasKey(const std::string& key) = 0;
    /// Called when all texts have been set, to write them to permanent storage.
    virtual void CommitSave() = 0;

    /// Loads the stored mappings of all players, and makes this the store for later changes. Mappings that are not
    /// stored, or cannot be read, stay unchanged.
    void Load();
    void Save();
    /// Reads one map of a player. Returns false if it is not stored here or cannot be read.
    bool Read(const InputPlayer& player, ControlMap& map);
};

} // namespace tarnwick
