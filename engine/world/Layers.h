#pragma once
#include <array>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>

namespace tarnwick
{

class App;

/// The 32 layers that objects lie in, by name, and which of them meet. Read from Layers.json.
class Layers
{
public:
    static constexpr uint32_t Everything = 0xFFFFFFFFu;

    Layers() { _meets.fill(Everything); }
    void Load(App& app);

    const std::string& Name(int layer) const { return _names[static_cast<size_t>(layer & 31)]; }
    /// -1 when there is none of that name.
    int Of(std::string_view name) const;
    /// A mask for casts; unknown names are logged.
    uint32_t Mask(std::initializer_list<std::string_view> names) const;
    /// All layers that this one meets.
    uint32_t Meeting(int layer) const { return _meets[static_cast<size_t>(layer & 31)]; }
    void SetName(int layer, std::string name) { _names[static_cast<size_t>(layer & 31)] = std::move(name); }
    void SetMeet(int a, int b, bool meet);

private:
    std::array<std::string, 32> _names{"Default"};
    std::array<uint32_t, 32> _meets;
};

} // namespace tarnwick
