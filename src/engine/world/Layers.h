#pragma once
#include <array>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>

namespace tarnwick
{

class App;

/// The 32 layers of objects by name, and which of them collide with each other. Read from Layers.json.
class Layers
{
public:
    static constexpr uint32_t Everything = 0xFFFFFFFFu;

    Layers() { _meets.fill(Everything); }
    void Load(App& app);

    const std::string& Name(int layer) const { return _names[static_cast<size_t>(layer & 31)]; }
    /// Returns -1 if no layer has that name.
    int Of(std::string_view name) const;
    /// Returns a mask for casts. Unknown names are logged.
    uint32_t Mask(std::initializer_list<std::string_view> names) const;
    /// A mask of all layers that this one collides with.
    uint32_t Meeting(int layer) const { return _meets[static_cast<size_t>(layer & 31)]; }
    void SetMeet(int a, int b, bool meet);

private:
    std::array<std::string, 32> _names{"Default"};
    std::array<uint32_t, 32> _meets;
};

} // namespace tarnwick
