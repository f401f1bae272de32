#pragma once
#include "engine/world/App.h"
#include "engine/world/Component.h"
#include <set>

namespace tarnwick
{

/// Shared by zones and move groups. In the editor they have an id, by which other objects refer to them, and a short
/// name for people, which floats above them.
class PlacedIdentity
{
public:
    /// The fields for ids, including that of sections.
    static constexpr std::array<std::string_view, 3> FieldsForIDs{"ZoneID", "SectionGuid", "GroupID"};

    struct Value
    {
        const char* FieldName;
        std::string& Field;
    };
    /// Creates whatever is missing, and a new name for an object that was placed or copied instead of loaded. Copies
    /// have got a new id before, together with everything that refers to them. Both values are stored in the level.
    static void Take(Component& owner, const Value& id, const Value& name, std::string (*nextName)(const Component&));
    /// The first of the numbered names that no other T has.
    template <class T>
    static std::string FreeName(const T& owner, std::string (*nameOf)(int number))
    {
        // Hundreds can be placed in one frame, so the world is searched only for the first of them.
        struct Names
        {
            int64_t Frame = -1;
            std::multiset<std::string> Taken;
        };
        auto& [frame, taken] = App::Current().Kept<Names>();
        if (std::exchange(frame, Time().FrameCount) != Time().FrameCount)
        {
            taken.clear();
            for (const T* one : App::Current().World.All<T>(Look::Everywhere))
                taken.insert(one->DisplayName);
        }
        if (auto own = taken.find(owner.DisplayName); own != taken.end())
            taken.erase(own);
        for (int number = 0;; ++number)
            if (std::string name = nameOf(number); !taken.contains(name))
                return *taken.insert(std::move(name));
    }
    /// Replaces the name that is already shown.
    void Show(Component& owner, Object* letterTemplate, const std::string& name);
    void Hide();

private:
    Ref<Object> _letter;
};

} // namespace tarnwick
