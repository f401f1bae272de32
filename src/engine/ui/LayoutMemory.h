#pragma once
#include <cstdint>

namespace tarnwick
{

/// The layout is computed anew for every query, because anything may have changed since the last one. Intermediate
/// results are cached only until the query returns. There is one cache per App.
struct LayoutMemory
{
    uint64_t Stamp = 1;
    int Readers = 0;
    void Forget() { ++Stamp; }
};

/// Keeps the cache valid for a series of queries: while it exists, only setters of rectangles clear the cache.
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
