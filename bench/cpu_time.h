// The time that some work takes of this thread alone: a software card paints on others.
#pragma once

#include <ctime>

inline double CpuSeconds() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + 1e-9 * static_cast<double>(time.tv_nsec);
}

template <class Work>
double CpuSeconds(const Work& work) {
    const double start = CpuSeconds();
    work();
    return CpuSeconds() - start;
}
