#pragma once

#include <filesystem>
#include <string>
#include <vector>

// What the card list says about the picture of one card.
struct ListedCard {
    std::string Name{};
    std::string Text{};
    std::string Type{};
    std::string Class{};
    int Rarity = 0;
    int Power = 0;
    std::string Image{};
    // The folder in which the client looks for pictures of this type of card.
    std::string Folder{};
    // True for resources: they can be a price, and prices show an icon.
    bool Pays = false;
};

std::vector<ListedCard> ReadCardList(const std::filesystem::path& file);
