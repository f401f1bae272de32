#pragma once
#include <atomic>
#include <memory>
#include <string>

namespace tarnwick
{

class Sprite;

/// A picture of the web, on its way or there. All who show the same one at a time share it. What comes is bounded, and
/// unpacked and made small beside the game, so that it never costs a frame.
class WebPicture
{
public:
    static constexpr size_t LargestFile = 4 << 20;
    static constexpr int LongestSide = 4096, LongestSideShown = 640;

    static std::shared_ptr<const WebPicture> Of(const std::string& address);

    bool IsOver() const { return _isOver; }
    /// Once it is over; null where there is no picture.
    const std::shared_ptr<tarnwick::Sprite>& Sprite() const { return _sprite; }

private:
    void unpack(const std::string& file);

    std::atomic<bool> _isOver = false;
    std::shared_ptr<tarnwick::Sprite> _sprite;
};

} // namespace tarnwick
