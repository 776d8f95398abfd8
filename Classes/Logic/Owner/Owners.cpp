#include "Classes/Logic/Owner/Owners.h"

#include <array>

#include "Classes/Logic/Owner/ChoosePlayer.h"
#include "Classes/Logic/Player/Player.h"

namespace {

class PlainOwner : public PlayerBase {
public:
    explicit PlainOwner(OwnerKind kind) : PlayerBase(kind) {}
};

std::array<PlayerBase*, 10> owners;

}  // namespace

ChoosePlayer* ChoosePlayer::Instance() {
    static auto* player = new ChoosePlayer;
    return player;
}

namespace Owners {

void on(OwnerKind kind, PlayerBase* owner) { owners[size_t(kind)] = owner; }

PlayerBase* get(OwnerKind kind) {
    if (kind == OwnerKind::None) return nullptr;
    if (kind == OwnerKind::Main) return GetMainPlayer();
    if (kind == OwnerKind::Chosen) return ChoosePlayer::Instance();
    PlayerBase*& owner = owners[size_t(kind)];
    if (!owner) owner = new PlainOwner(kind);
    return owner;
}

PlayerBase* of(int64_t userId) {
    return get(userId == GetMainPlayer()->GetUserId() ? OwnerKind::Main : OwnerKind::Chosen);
}

void resetModes() {
    ChoosePlayer::Instance()->ResetAll();
    for (PlayerBase* owner : owners)
        if (owner) owner->ResetAll();
}

}  // namespace Owners
