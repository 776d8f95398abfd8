// Collecting blue ink at the sand table, and shared fields, which players take from each other.
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/SandTable/PuzzlePlayer.h"
#include "Classes/Logic/scene/NodeTips.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t { TextNotYours = 34315, TextNothingThere = 34317 };
constexpr engine::Color3 Cyan{0, 255, 255};
constexpr uint16_t GatherSound = 167;
constexpr int FieldsPerUpdate = 8;  // number of fields from which one call of `sweep` collects

}  // namespace

// --- Gathering

bool PuzzlePlayer::gather(GameObject* field) {
    return GainResource(static_cast<SandTableField*>(field), OnlyWorthwhile);
}

bool PuzzlePlayer::GainResource(SandTableField* field, Gain gain) {
    const bool isCovered = Screens::isWindowOpen() || Screens::isPanelOpen();
    if (isCovered || !IsOperateable() || !field->GivesInk()) return false;
    if (!field->IsActive() || !field->level()) return false;
    if (gain == OnlyWorthwhile && !field->IsFullEnough()) return false;
    const int64_t room = int64_t(SandTableRules::MostInk) - GetMainPlayer()->GetBlueEssence();
    const int64_t amount = std::min<int64_t>(field->stored(), room);
    if (amount <= 0) return false;
    if (GetPickedObject() && field != GetPickedObject()) PickUpGameObject(nullptr);
    field->RequestGainRes();
    if (INode* node = field->GetNode()) {
        const int64_t capacity = std::max<int64_t>(field->level()->Resources_Stored, 1);
        const int percent = int(amount * 100 / capacity);
        ActionPlayer::GetInstance()->PlayCollectAction(node, percent);
        NodeTips::floatText(node, formatText("+%d", int(amount)), Cyan);
    }
    AudioManager::Instance()->PlayEffect(GatherSound);
    if (m_sweep == Rests) {
        m_sweep = 0;
        sweep();
    }
    return true;
}

// Collects from the next fields that have enough ink. `update` calls it again until all had their turn.
void PuzzlePlayer::sweep() {
    if (m_sweep == Rests) return;
    int gathered = 0;
    for (auto next = m_fields.lower_bound(m_sweep); next != m_fields.end(); ++next) {
        if (gathered == FieldsPerUpdate) return;
        m_sweep = next->first + 1;
        if (GainResource(next->second.get(), OnlyWorthwhile)) ++gathered;
    }
    m_sweep = Rests;
}

// Returns the entry of a field in the server's list; null if it has none. Unused entries have no level.
MSG_RESP_SANDTABLEBUILDINFO_TEMP* PuzzlePlayer::resourceEntry(int cell) {
    for (auto& entry : m_resources.fields)
        if (entry.level && entry.cell == cell) return &entry;
    return nullptr;
}

void PuzzlePlayer::keepStorage(const SandTableField& field) {
    if (field.GetType() == SandTableField::Resource) {
        if (auto* entry = resourceEntry(field.cell())) entry->stored = uint32_t(field.stored());
    } else if (auto* record = GetSandTablePvpFieldById(field.cell())) {
        if (field.IsOwer()) record->stored = uint32_t(field.stored());
        if (field.stored() == 0) record->toGather = 0;
    }
}

// --- Shared fields and their owners

MSG_RESP_SANDTABLEPVPFIELD_TEMP* PuzzlePlayer::GetSandTablePvpFieldById(int cell) {
    auto record = m_shared.find(cell);
    return record == m_shared.end() ? nullptr : &record->second;
}

const MSG_RESP_SANDTABLEOWNERINFO* PuzzlePlayer::GetSandTableOwnerInfo(int64_t user) const {
    auto owner = m_owners.find(user);
    return owner == m_owners.end() ? nullptr : &owner->second;
}

SandTableField* PuzzlePlayer::fieldOfKind(int cell, SandTableField::Kind kind) const {
    SandTableField* field = GetField(cell);
    return field && field->GetType() == kind ? field : nullptr;
}

void PuzzlePlayer::syncShared() {
    for (auto& [cell, field] : m_fields)
        if (field->GetType() == SandTableField::Shared) bindShared(cell);
}

void PuzzlePlayer::bindShared(int cell) {
    SandTableField* field = fieldOfKind(cell, SandTableField::Shared);
    if (!field) return;
    if (const auto* record = GetSandTablePvpFieldById(cell)) {
        const auto copy = *record;  // a copy, since the field writes its ink into the record
        field->SyncSandTablePvpField(&copy);
    } else {
        field->SyncSandTablePvpField(nullptr);
    }
    ownerChanged(*field);
}

void PuzzlePlayer::listenForShared() {
    // A field has a new owner, who begins without ink.
    Messages::on<MSG_RESP_FINISHPVPFIELD>([this](auto& message) {
        auto record = message.field;
        record.seconds = 0;
        record.stored = 0;
        m_shared[record.cell] = record;
        bindShared(record.cell);
    });
    // The answer when the player collects ink from a shared field.
    Messages::on<MSG_RESP_COLLECTPVPFIELD>([this](auto& m) {
        if (m.result) say(TextNothingThere);
        if (auto* record = GetSandTablePvpFieldById(m.field.cell)) {
            record->owner = m.field.owner;
            if (!m.result) record->toGather = 0;
        }
        bindShared(m.field.cell);
    });
    // Sent when another player has changed a field.
    Messages::on<MSG_RESP_UPDATESANDTABLEOWNERINFO>([this](auto& m) {
        auto* record = GetSandTablePvpFieldById(m.field.cell);
        if (m.result == m.Nothing || !record) return;
        record->owner = m.field.owner;
        record->seconds = m.field.seconds;
        record->exp = m.field.exp;
        bindShared(m.field.cell);
    });
    Messages::on<MSG_RESP_UPDATESANDTABLEESSENCE>([this](auto& m) {
        const auto found = std::find_if(m_shared.begin(), m_shared.end(),
                                        [&m](const auto& each) { return each.second.id == m.field; });
        if (found == m_shared.end()) return;
        auto& record = found->second;
        record.owner = m.owner;
        record.seconds = 0;
        record.stored = 0;
        ++record.exp;  // a field gets one point with each new owner
        record.toGather = m.toGather;
        bindShared(found->first);
    });
    // The answer when the player upgrades a field.
    Messages::on<MSG_RESP_UPDATE_PVPFIELD>([this](auto& m) {
        if (GameLogic::Instance()->GetState() != StateSandTable) return;
        using Answer = MSG_RESP_UPDATE_PVPFIELD;
        switch (m.result) {
            case Answer::Done: break;
            case Answer::TooPoor:
                return say(formatText(GetTextInfo(Texts::NeedMore), GetTextInfo(Texts::RedInk)));
            case Answer::NotYours: return say(TextNotYours);
        }
        auto* record = GetSandTablePvpFieldById(m.field.cell);
        if (!record) return;
        const int32_t seconds = record->seconds;  // the upgrade doesn't change this value
        *record = m.field;
        record->seconds = seconds;
        bindShared(m.field.cell);
        if (auto* field = fieldOfKind(m.field.cell, SandTableField::Shared)) field->NotifyUpgradePvpField();
    });
    Messages::on<MSG_RESP_SANDTABLEOWNERINFO>([this](auto& m) {
        m_owners[m.user] = m;
        for (const auto& [cell, field] : m_fields)
            if (field->GetType() == SandTableField::Shared && field->owner() == m.user) ownerChanged(*field);
    });
}

void PuzzlePlayer::listenForGathering() {
    m_cache.on<MSG_RESP_SANDTABLEPVPFIELD>(
        PlayerMsgCache::Last, [this] { return m_state == Loads || CanMsgExcute(); },
        [this](auto& m) {
            m_shared.clear();
            for (const auto& record : Message::entries(m.fields, m.count)) m_shared[record.cell] = record;
            if (m_state == Runs)
                syncShared();
            else
                loadAgain(SharedFields);
        });
    Messages::on<MSG_RESP_GAINSANDTABLEBUILDRES>([this](auto& m) {
        if (auto* field = fieldOfKind(m.cell, SandTableField::Resource)) field->SetStorage(m.stored);
    });
    Messages::on<MSG_RESP_UPGRADESANDTABLERESBUILD>([this](auto& m) {
        if (auto* entry = resourceEntry(m.cell)) {
            entry->level = m.level;
            entry->stored = m.stored;
        }
        if (auto* field = fieldOfKind(m.cell, SandTableField::Resource)) field->SyncUpgradeResBuild(m);
    });
    listenForShared();
}
