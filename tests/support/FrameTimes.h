#pragma once
#include <functional>
#include <map>
#include <string>

namespace Velmora {

/// Keeps the longest frame of each page and dialog that a test plays, for bench/run. Does nothing unless
/// VELMORA_FRAME_TIMES names a file, to which it adds a line for each: milliseconds, what was shown, the
/// test.
class FrameTimes {
 public:
  ~FrameTimes();
  /// Plays one frame of the World. Only the time of this thread counts, so others may run beside it.
  void Play(float seconds);
  /// What another machine does in the middle of a frame doesn't count.
  void PlayElsewhere(const std::function<void()>& work);

  /// A frame that fetches or stores a file doesn't count.
  bool isDownloading = false;

 private:
  std::map<std::string, double> longestMilliseconds;
  double elsewhereMilliseconds = 0;
};

}  // namespace Velmora
