// Processor time. What else runs on the machine hardly counts in it.
#pragma once

#include <ctime>

inline double CpuSeconds(clockid_t of = CLOCK_THREAD_CPUTIME_ID) {
    timespec time{};
    clock_gettime(of, &time);
    return static_cast<double>(time.tv_sec) + 1e-9 * static_cast<double>(time.tv_nsec);
}

// What some work takes of this thread alone: a software card paints on others.
template <class Work>
double CpuSeconds(const Work& work) {
    const double start = CpuSeconds();
    work();
    return CpuSeconds() - start;
}

// What it takes of all threads, the painting ones too.
template <class Work>
double AllCpuSeconds(const Work& work) {
    const double start = CpuSeconds(CLOCK_PROCESS_CPUTIME_ID);
    work();
    return CpuSeconds(CLOCK_PROCESS_CPUTIME_ID) - start;
}
