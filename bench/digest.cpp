// Computes the digest of a document of 4 KB, compared with nettle. The goal is at most 1.2 times its time.
#include <benchmark/benchmark.h>
#include <nettle/md5.h>

#include "Classes/Encrypt/MD5.h"

static const std::string document(4096, 'a');

static void ours(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(CMD5::MDString(document));
    state.SetBytesProcessed(state.iterations() * int64_t(document.size()));
}
BENCHMARK(ours);

static void nettle(benchmark::State& state) {
    for (auto _ : state) {
        md5_ctx digest;
        md5_init(&digest);
        md5_update(&digest, document.size(), reinterpret_cast<const uint8_t*>(document.data()));
        uint8_t bytes[MD5_DIGEST_SIZE];
        md5_digest(&digest, sizeof bytes, bytes);
        benchmark::DoNotOptimize(bytes);
    }
    state.SetBytesProcessed(state.iterations() * int64_t(document.size()));
}
BENCHMARK(nettle);
