#pragma once
#include <benchmark/benchmark.h>
#include <string>

/// The name of a benchmark, with its budget if it has one: `->Name(FIGURE("copying a template | 0.2 ms"))`. It carries
/// its file, by which ./bench finds it.
#define FIGURE(text) (std::string(__FILE__ ": ") + (text))
