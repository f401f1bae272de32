#pragma once
#include <cstdint>

namespace tarnwick
{

/// Layout is worked out anew at every question, since anything may have been changed in between. What one question has
/// to work out on its way is remembered until it is answered; one per App.
struct LayoutMemory
{
    uint64_t Stamp = 1;
    int Readers = 0;
    void Forget() { ++Stamp; }
};

/// For a whole row of questions: while it lives, only setters of rectangles make the layout forget.
class LayoutReading
{
public:
    LayoutReading();
    explicit LayoutReading(LayoutMemory& memory) : _memory(memory)
    {
        if (_memory.Readers++ == 0)
            _memory.Forget();
    }
    ~LayoutReading() { --_memory.Readers; }
    LayoutReading(const LayoutReading&) = delete;

private:
    LayoutMemory& _memory;
};

} // namespace tarnwick
