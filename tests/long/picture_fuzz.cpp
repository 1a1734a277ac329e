// Decodes damaged pictures and Lottie documents. Each must take less than a minute. A document may crash its reader,
// which runs in its own process. Usage: picture_fuzz SECONDS

#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <stdexcept>
#include <thread>

#include "engine/draw/lottie_process.h"
#include "engine/draw/picture.h"
#include "fuzz.h"
#include "tests/engine/draw/lottie_samples.h"
#include "tests/engine/draw/picture_samples.h"

using fuzz::text;

namespace {

std::string TextOf(const samples::Bytes& bytes) { return {bytes.begin(), bytes.end()}; }

bool DecodePicture() { return draw::Picture::Decode(std::as_bytes(std::span(text))) != nullptr; }

/// Replaces a number with an extreme one, because those make documents slow.
void MutateNumber() {
  static const std::string Numbers[] = {"0", "-1", "1e30", "-1e9", "99999999", "0.001", "100", "1000", "7"};
  // The search starts anywhere, so it may hit the middle of a number: "100" met at its second
  // digit and replaced with "7" becomes "17". If no digit follows, the text stays as it is.
  std::size_t begin = text.find_first_of("0123456789", fuzz::RandomBelow(text.size()));
  if (begin != std::string::npos) {
    std::size_t end = text.find_first_not_of("0123456789.", begin);
    text.replace(begin, end - begin, Numbers[fuzz::RandomBelow(std::size(Numbers))]);
  }
}

// Asks for frames 0, 30, 60 and 90, and waits for each before the next. The loop has no time limit
// of its own; the alarm set in main ends a wait that lasts too long.
bool DrawLottie() {
  try {
    draw::LottieProcess process(text, 100, 100);
    for (int frame = 0; frame < 120; frame += 30) {
      process.RequestFrame(frame);
      while (!process.TakeFrame()) {
        std::this_thread::sleep_for(std::chrono::microseconds(100));
      }
    }
    return true;
  } catch (const std::invalid_argument&) {
    return false;
  }
}

}  // namespace

int main(int, char** arguments) {
  std::signal(SIGALRM, [](int) { std::abort(); });
  const std::vector<std::string> pictures = {TextOf(samples::MakePng(40, 20)), TextOf(samples::MakeJpeg(40, 20, 6)),
                                             TextOf(samples::MakeWebp(40, 20, true)),
                                             TextOf(samples::MakeWebp(40, 20, false))};
  const std::vector<std::string> documents = {samples::Everything, samples::Squares};
  text = samples::Squares;
  // An undamaged document must work first. Otherwise a broken helper would look like a run in
  // which no document was readable.
  if (!DrawLottie()) {
    std::puts("The helper process that draws Lottie documents does not work.");
    return 1;
  }
  int readable = 0;
  int count = fuzz::RunFor(arguments[1], [&](std::size_t round) {
    // Replaces the alarm of the previous round, so the minute covers the 50 pictures and the
    // document of this round together.
    alarm(60);
    for (int i = 0; i < 50; ++i) {
      text = pictures[fuzz::RandomBelow(pictures.size())];
      fuzz::Mutate(pictures);
      readable += DecodePicture();
    }
    text = documents[round % documents.size()];
    if (round % 4 == 0) {
      fuzz::Mutate(documents);
    }
    // Changes 0 to 7 numbers, and a later change may hit the result of an earlier one.
    for (std::size_t i = fuzz::RandomBelow(8); i > 0; --i) {
      MutateNumber();
    }
    readable += DrawLottie();
  });
  std::printf("%d damaged Lottie documents and 50 times as many pictures: %d could be read\n", count, readable);
}
