// What players wear and use, as far as the others see it.
#include "model/bait_multiplier.h"
#include "server/game/room.h"

namespace tidewake::server {

void Room::SendPossessions(Client& client) {
    Player::Kits kits = client.OwnKits();
    for (auto& [id, other] : _clients)
        if (other.get() != &client)
            for (const NetworkKitData* kit : other->WornKits()) kits.push_back(kit);
    client.SendKits(kits);
    for (auto& [id, other] : _clients) {
        SendLoadout(client, *other);
        if (other.get() == &client) continue;
        other->SendKits(client.WornKits());
        SendLoadout(*other, client);
    }
    client.SendPossessions();
}

void Room::EquipBait(Client& client, uint16_t bait) {
    if (!_data.Tables.BaitDB().GetConfigByHashedId(bait)) return;
    client.Profile.SetBait(bait);
    if (!client.Line.IsOut) RenewHook(client);
}

void Room::SetBaitMultiplier(Client& client, uint16_t multiplier) {
    if (client.HasBaitMultiplier && std::ranges::find(BAIT_MULTIPLIERS, multiplier) != BAIT_MULTIPLIERS.end())
        client.Profile.SetBaitMultiplier(multiplier);
    SendInfo(client, client);
}

void Room::Wear(Client& client, const wire::KitLoadoutData* wanted) {
    // If the change is refused, send what the player still wears.
    if (!wanted || !client.Profile.Wear(FromWire(*wanted))) return SendLoadout(client, client);
    Player::Kits kits = client.WornKits();
    for (auto& [id, other] : _clients) {
        if (other.get() != &client) other->SendKits(kits);
        SendLoadout(*other, client);
    }
}

void Room::SendLoadout(Client& to, const Client& about) {
    wire::KitLoadoutData data = ToWire(about.Profile.Loadout());
    to.SendMessage([&](auto& b) { return wire::CreateMessageKitLoadoutUpdate(b, about.Id, &data); });
}

void Room::UsePowerUp(Client& client, uint16_t id) {
    const PowerUpConfig* powerUp = _data.Tables.PowerUpDB().GetConfigByHashedId(id);
    if (!powerUp || _mode.DisablePowerups || !client.Profile.Exchange(GoodsItem(GoodsType::PowerUp, id, 1))) return;
    SendToAll([&](auto& b) { return wire::CreateMessagePowerUpActivated(b, client.Boat, id); });
    if (powerUp->Type == PowerUpType::KillFishes) return _school.ScareOff(powerUp->RarityEffect);
    for (int i = 0; i < _data.Rules.ShoalFish; ++i) _school.Appear(powerUp->RarityEffect, &client);
}

}
