// Enciphers a message of 1 KB, compared with nettle. The goal is 1.15 times its speed.
#include <benchmark/benchmark.h>
#include <nettle/des.h>

#include "Classes/Encrypt/Langh.h"

static void ours(benchmark::State& state) {
    Langh cipher;
    cipher.InitializeK("ABCDEFGH");
    std::vector<uint8_t> message(1024, 7);
    for (auto _ : state) {
        cipher.Encrypt(message.data(), message.size());
        benchmark::DoNotOptimize(message.data());
    }
    state.SetBytesProcessed(state.iterations() * int64_t(message.size()));
}
BENCHMARK(ours);

static void nettle(benchmark::State& state) {
    des_ctx cipher;
    des_set_key(&cipher, reinterpret_cast<const uint8_t*>("ABCDEFGH"));
    std::vector<uint8_t> message(1024, 7);
    for (auto _ : state) {
        des_encrypt(&cipher, message.size(), message.data(), message.data());
        benchmark::DoNotOptimize(message.data());
    }
    state.SetBytesProcessed(state.iterations() * int64_t(message.size()));
}
BENCHMARK(nettle);
