/*
 * Reads the layer names and the pairs that do not collide, and turns names into indices and bit
 * masks. The names must be stored before the pairs are read, because each pair is looked up with
 * Of. A missing file leaves the defaults: one named layer, and everything collides.
 */
#include "engine/world/App.h"

namespace tarnwick
{

void Layers::Load(App& app)
{
    auto text = app.Resources.Text("Layers", ".json");
    if (!text)
        return;
    // { "names": ["Default", …], "apart": [["Robot", "Debris"], …] }
    std::string file = "Layers.json";
    try
    {
        Node tree = ParseJson(*text, file);
        Reader reader(app.Types, file);
        std::vector<std::string> names;
        std::vector<std::array<std::string, 2>> apart;
        if (const Node* node = tree.Find("names"))
            ValueOps<decltype(names)>::Read(reader, *node, names);
        if (names.size() > _names.size())
            reader.Fail(tree, "more than 32 layers");
        // Overwrites from index 0; slots beyond the end of the list keep their names.
        std::copy(names.begin(), names.end(), _names.begin());
        if (const Node* node = tree.Find("apart"))
        {
            ValueOps<decltype(apart)>::Read(reader, *node, apart);
            for (const auto& [a, b] : apart)
            {
                if (Of(a) < 0 || Of(b) < 0)
                    reader.Fail(*node, "there is no layer '" + (Of(a) < 0 ? a : b) + "'");
                // Pairs are applied one by one, so those before a faulty pair stay in force.
                SetMeet(Of(a), Of(b), false);
            }
        }
    }
    catch (const DataError& error)
    {
        app.Log.Error(error.what());
    }
}

int Layers::Of(std::string_view name) const
{
    // Unused slots have empty names, so an empty name must not match, or it would return the first
    // free slot.
    for (size_t i = 0; i < _names.size(); ++i)
        if (!name.empty() && _names[i] == name)
            return static_cast<int>(i);
    return -1;
}

uint32_t Layers::Mask(std::initializer_list<std::string_view> names) const
{
    uint32_t mask = 0;
    for (std::string_view name : names)
    {
        int layer = Of(name);
        if (layer < 0)
            TheLog().Error("there is no layer '" + std::string(name) + "'");
        else
            mask |= 1u << layer;
    }
    // Names at indices 0 and 3 give 1 | 8 = 9; unknown names add no bit.
    return mask;
}

void Layers::SetMeet(int a, int b, bool meet)
{
    // Set in both directions, so that Meeting gives the same answer from either layer.
    auto set = [&](int of, int other)
    {
        uint32_t& mask = _meets[static_cast<size_t>(of & 31)];
        uint32_t bit = 1u << (other & 31);
        mask = meet ? mask | bit : mask & ~bit;
    };
    set(a, b);
    set(b, a);
}

} // namespace tarnwick
