#pragma once

#include <benchmark/benchmark.h>

// Counts what the benchmarks take from the heap: a frame of a steady screen should need nothing.
long CountAllocations();

// Shows the allocations of each round beside its time.
class AllocationCounter {
public:
    explicit AllocationCounter(benchmark::State& state) : m_state(state), m_before(CountAllocations()) {}
    ~AllocationCounter() {
        const auto count = static_cast<double>(CountAllocations() - m_before);
        m_state.counters["allocations"] = benchmark::Counter(count, benchmark::Counter::kAvgIterations);
    }

private:
    benchmark::State& m_state;
    long m_before;
};
