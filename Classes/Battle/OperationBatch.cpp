#include "Classes/Battle/OperationBatch.h"

#include <algorithm>
#include <utility>

using battle::truncated;

// The frames of a batch are bits: 1 for a frame with operations or new monsters before it.
constexpr int FramesAWord = 32;

void OperationBatch::clear() {
    m_batch = {};
    m_frameMarked = false;
}

void OperationBatch::add(uint8_t kind, uint16_t value, battle::Point at) {
    markFrame();
    record({.value = value, .x = uint16_t(truncated(at.x)), .y = uint16_t(truncated(at.y)), .kind = kind});
}

void OperationBatch::record(const ClientOperation& operation) {
    if (!synchronised()) return;
    m_batch.operations[m_batch.count++] = operation;
    send();
}

void OperationBatch::nextFrame() {
    if (!synchronised()) return;
    if (std::exchange(m_frameMarked, false)) {
        m_batch.frames[m_batch.frameCount / FramesAWord] |= 1u << m_batch.frameCount % FramesAWord;
        if (m_batch.count) m_batch.operations[m_batch.count - 1].kind |= ClientOperation::LastOfFrame;
    }
    ++m_batch.frameCount;
}

void OperationBatch::send(bool force) {
    if (!synchronised()) return;
    const bool isFull =
        m_batch.count == std::size(m_batch.operations) || m_batch.frameCount >= m_framesAtOnce;
    const bool isEmpty = !m_batch.count && !m_batch.frameCount;
    if (!isFull && (!force || isEmpty)) return;
    m_batch.head.length = uint16_t(offsetof(MSG_REQUEST_CLIENT_OPERATION, operations) +
                                   m_batch.count * sizeof(ClientOperation));
    m_batch.sequence = nextSequence();
    ::send(m_batch);
    clear();
}

// --- Reading batches again, to replay a battle

void RecordedOperations::add(const MSG_REQUEST_CLIENT_OPERATION& batch) {
    const int frames = std::min<int>(batch.frameCount, FramesAWord * std::size(batch.frames));
    int frame = 0;
    const auto isMarked = [&] { return batch.frames[frame / FramesAWord] >> frame % FramesAWord & 1; };
    // The first operations belong to the first marked frame, those after a `LastOfFrame` to the next one.
    for (const ClientOperation& operation : Message::entries(batch.operations, batch.count)) {
        while (frame < frames && !isMarked()) ++frame;
        m_operations.emplace(m_frames + frame, operation);
        if (operation.kind & ClientOperation::LastOfFrame) ++frame;
    }
    m_frames += frames;
}

std::vector<ClientOperation> RecordedOperations::before(int frame) const {
    std::vector<ClientOperation> operations;
    const auto [begin, end] = m_operations.equal_range(frame);
    for (auto entry = begin; entry != end; ++entry) operations.push_back(entry->second);
    return operations;
}
