// How fast records are read and written, beside the parser alone.

#include <simdjson.h>

#include <algorithm>
#include <chrono>
#include <cstdio>

#include "tests/engine/json/samples.h"

using namespace json;

namespace {

/// The best of several rounds, in microseconds for each call.
template <class F>
double Microseconds(F run) {
  constexpr int Calls = 20'000;
  double best = 1e9;
  for (int round = 0; round < 7; ++round) {
    auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < Calls; ++i) {
      run();
    }
    std::chrono::duration<double, std::micro> time = std::chrono::steady_clock::now() - start;
    best = std::min(best, time.count() / Calls);
  }
  return best;
}

template <class T>
void Measure(const char* name, const T& record) {
  std::string text = ToText(record, HubPayloads);
  auto print = [&](const char* what, double time) {
    std::printf("%-12s %-12s %6.2f us %6.0f MB/s\n", name, what, time, text.size() / time);
  };
  simdjson::dom::parser parser;
  std::printf("%-12s %zu bytes\n", name, text.size());
  print("parsed only", Microseconds([&] { parser.parse(text).value(); }));
  print("read", Microseconds([&] { FromText<T>(text, HubPayloads); }));
  print("written", Microseconds([&] { ToText(record, HubPayloads); }));
}

}  // namespace

int main() {
  Measure("30 members", samples::MakeProfile());
  Measure("room update", samples::MakeRoomUpdate());
}
