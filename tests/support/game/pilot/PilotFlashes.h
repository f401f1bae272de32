#pragma once
#include "engine/base/Colour.h"
#include "engine/base/Vector.h"
#include "engine/world/System.h"
#include <array>
#include <cstdint>
#include <deque>
#include <memory>
#include <string>
#include <vector>

namespace tarnwick
{

class Texture;

/// Finds patches of the picture that change abruptly and are back within 20 frames: a floor that vanishes, or a panel
/// that flashes up. Drawing every frame is slow, so it only watches while nobody steers, on rides, and for some seconds
/// after each change. It ignores frames in which the camera jumps or turns fast; see PilotEyes for those.
class PilotFlashes : public System
{
public:
    /// With a folder, it saves four pictures of each flash there, side by side: the last one before it, its first and
    /// its last one, and the next one.
    explicit PilotFlashes(std::string folder) : _folder(std::move(folder)) {}

    void OnInput() override;
    void OnDraw() override;

    const std::vector<std::string>& Found() const { return _found; }
    std::string Report() const;

private:
    using Cell = std::array<uint8_t, 3>;
    struct Picture
    {
        std::shared_ptr<Texture> Screen;
        /// The mean colour of each cell, and the darkest and brightest ones among its neighbours. Something that moves
        /// a little stays between them.
        std::vector<Cell> Mean, Low, High;
        /// Of the camera.
        Vector3 Eye, Ahead;
    };
    struct Patch
    {
        int Cells = 0, Frames = 0;
        int Left = 0, Top = 0, Right = 0, Bottom = 0;
    };

    void digest(Picture& picture) const;
    static int difference(const Picture& one, size_t cell, const Picture& other, size_t otherCell);
    /// 0 if a cell has not just come back from a flash. Otherwise its length in frames.
    int flashAt(size_t cell) const;
    Patch findLargest(std::vector<int>& flashes) const;
    bool wasCalm(int frames) const;
    bool hasMoved(const Patch& patch) const;
    void save(const Patch& patch, const std::string& name) const;

    std::string _folder, _shown;
    bool _watches = false;
    int64_t _frame = 0, _drawn = 0, _changedAt = 0;
    int _columns = 0, _rows = 0;
    std::deque<Picture> _last;
    std::vector<std::string> _found;
};

} // namespace tarnwick
