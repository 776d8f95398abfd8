#include "Classes/Battle/OperationBatch.h"

#include <algorithm>

using battle::truncated;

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
        m_batch.frames[m_batch.frameCount / 32] |= 1u << m_batch.frameCount % 32;
        if (m_batch.count) m_batch.operations[m_batch.count - 1].kind |= ClientOperation::LastOfFrame;
    }
    ++m_batch.frameCount;
}

void OperationBatch::send(bool force) {
    if (!synchronised()) return;
    const bool full = m_batch.count == std::size(m_batch.operations) || m_batch.frameCount >= m_framesAtOnce;
    if (!full && !(force && (m_batch.count || m_batch.frameCount))) return;
    m_batch.head.length = uint16_t(offsetof(MSG_REQUEST_CLIENT_OPERATION, operations) +
                                   m_batch.count * sizeof(ClientOperation));
    m_batch.sequence = nextSequence();
    ::send(m_batch);
    clear();
}

// --- Reading batches again, to replay a battle

void RecordedOperations::add(const MSG_REQUEST_CLIENT_OPERATION& batch) {
    const int frames = std::min<int>(batch.frameCount, 32 * std::size(batch.frames));
    int frame = 0;
    const auto isMarked = [&] { return batch.frames[frame / 32] >> frame % 32 & 1; };
    for (const ClientOperation& operation : Message::entries(batch.operations, batch.count)) {
        while (frame < frames && !isMarked()) ++frame;
        m_operations.emplace(m_frames + frame, operation);
        if (operation.kind & ClientOperation::LastOfFrame) ++frame;
    }
    m_frames += frames;
}

std::vector<ClientOperation> RecordedOperations::before(int frame) const {
    std::vector<ClientOperation> operations;
    const auto [first, last] = m_operations.equal_range(frame);
    for (auto done = first; done != last; ++done) operations.push_back(done->second);
    return operations;
}
