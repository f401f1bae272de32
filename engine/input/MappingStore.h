#pragma once
#include <string>

namespace tarnwick
{

struct ControlMap;
class InputPlayer;

/// Where a game keeps its players' mappings: texts by key, which it neither reads nor changes. A component that
/// implements the four operations is such a store.
class MappingStore
{
public:
    virtual ~MappingStore() = default;
    virtual void SetString(const std::string& key, const std::string& text) = 0;
    /// Asked only for keys that there are.
    virtual std::string GetString(const std::string& key) = 0;
    virtual bool HasKey(const std::string& key) = 0;
    /// The texts are complete: keep them.
    virtual void CommitSave() = 0;

    /// Gives all players the mappings kept here, and makes this the store that later changes go to. What is not kept,
    /// or cannot be read, stays as it is.
    void Load();
    void Save();
    /// One map of a player; false when it is not kept here, or cannot be read.
    bool Read(const InputPlayer& player, ControlMap& map);
};

} // namespace tarnwick
