// Benchmarks of reading and writing records.

#include "common/benchmark.h"
#include "tests/data/samples.h"
#include "tests/engine/json/samples.h"

using namespace json;
using bench::Benchmark;

namespace {

template <class T>
double MeasureReading(const T& record) {
  // The text is made outside the measured call, so only the parsing is timed.
  std::string text = ToText(record, HubPayloads);
  return bench::MeasureCall([&] { FromText<T>(text, HubPayloads); });
}

// Counts megabytes of 1e6 bytes in the written text, so both speeds below refer to the same size.
double MegabytesOf(const auto& record) { return static_cast<double>(ToText(record, HubPayloads).size()) / 1e6; }

const Benchmark read("read-record", "MB/s", [] {
  samples::Profile profile = samples::MakeProfile();
  return MegabytesOf(profile) / MeasureReading(profile);
});

const Benchmark write("write-record", "MB/s", [] {
  samples::Profile profile = samples::MakeProfile();
  return MegabytesOf(profile) / bench::MeasureCall([&] { ToText(profile, HubPayloads); });
});

// Returns the time of one call itself, where the two benchmarks above divide a size by it.
const Benchmark update("read-update", "us", [] { return MeasureReading(samples::MakeCardRoom()); });

}  // namespace
