#include "Classes/Logic/Player/Owners.h"

#include <array>

#include "Classes/Logic/Player/Player.h"

namespace {

// The owner of the map in modes that don't set one of their own.
class PlainOwner : public PlayerBase {
public:
    explicit PlainOwner(OwnerKind kind) : PlayerBase(kind) {}
};

std::array<PlayerBase*, size_t(OwnerKind::Count)> owners;  // without the player himself

}  // namespace

namespace Owners {

void on(OwnerKind kind, PlayerBase* owner) { owners[size_t(kind)] = owner; }

PlayerBase* get(OwnerKind kind) {
    if (kind == OwnerKind::None) return nullptr;
    if (kind == OwnerKind::Main) return GetMainPlayer();
    PlayerBase*& owner = owners[size_t(kind)];
    if (!owner) owner = new PlainOwner(kind);
    return owner;
}

PlayerBase* of(int64_t userId) {
    return get(userId == GetMainPlayer()->GetUserId() ? OwnerKind::Main : OwnerKind::Chosen);
}

void resetModes() {
    for (PlayerBase* owner : owners)
        if (owner) owner->ResetAll();
}

}  // namespace Owners
