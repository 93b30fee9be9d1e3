#pragma once
#include <atomic>
#include <exception>
#include <string>
#include <thread>
#include <vector>

#include "packer/Files.h"

namespace Velmora {

/// Calls `work(0)` to `work(count - 1)` on all threads. Every fault is reported, not only the first; one
/// that all rows of a table share, once.
template <class Work>
void ForAll(size_t count, const Work& work) {
  std::atomic<size_t> next = 0;
  std::vector<std::string> faults(count);
  const auto run = [&] {
    for (size_t i = next++; i < count; i = next++) {
      try {
        work(i);
      } catch (const std::exception& error) {
        faults[i] = error.what();
      }
    }
  };
  {
    std::vector<std::jthread> threads;
    for (unsigned i = 1; i < std::thread::hardware_concurrency() && i < count; i++) threads.emplace_back(run);
    run();
  }
  std::string all;
  for (const std::string& fault : faults)
    if (all.find(fault) == all.npos) all += (all.empty() ? "" : "\n") + fault;
  if (!all.empty()) throw PackError(all);
}

}  // namespace Velmora
