// How fast records are read and written.

#include "common/figure.h"
#include "tests/data/samples.h"
#include "tests/engine/json/samples.h"

using namespace json;
using bench::Figure;

namespace {

template <class T>
double TimeToRead(const T& record) {
  std::string text = ToText(record, HubPayloads);
  return bench::TimeOf([&] { FromText<T>(text, HubPayloads); });
}

double Megabytes(const auto& record) { return static_cast<double>(ToText(record, HubPayloads).size()) / 1e6; }

const Figure read("read-record", "MB/s", [] {
  samples::Profile profile = samples::MakeProfile();
  return Megabytes(profile) / TimeToRead(profile);
});

const Figure write("write-record", "MB/s", [] {
  samples::Profile profile = samples::MakeProfile();
  return Megabytes(profile) / bench::TimeOf([&] { ToText(profile, HubPayloads); });
});

const Figure update("read-update", "us", [] { return TimeToRead(samples::MakeCardRoom()); });

}  // namespace
