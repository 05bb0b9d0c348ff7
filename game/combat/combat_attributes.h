#pragma once
// What units, weapons and projectiles carry: their characteristics, requests and marks, places and directions.
#include "game/core/attributes/numeric_attributes.h"
#include "game/core/attributes/reference_attributes.h"
#include "game/core/attributes/value_attributes.h"

namespace game {

// ---- CharacteristicsTag

ATTRIBUTE(HealthAttribute, FloatAttribute)          // the health left; its maximum is the full health
ATTRIBUTE(DamageAttribute, FloatAttribute)          // of a weapon; in DynamicsTag of an attack the damage of that hit
ATTRIBUTE(TotalDamageAttribute, IntAttribute)       // the damage of a weapon as players see it
ATTRIBUTE(CriticalChanceAttribute, FloatAttribute)  // 0 to 1
ATTRIBUTE(CriticalMultiplierAttribute, FloatAttribute)  // what a critical hit adds: 0.5 for half as much again
ATTRIBUTE(PowerAttribute, FloatAttribute)               // the power rating of an item
ATTRIBUTE(AimStabilityAttribute, FloatAttribute)        // 0 and up
ATTRIBUTE(AttackDistanceAttribute, FloatAttribute)
ATTRIBUTE(AttackRateAttribute, FloatAttribute)      // seconds between attacks
ATTRIBUTE(ReloadTimeAttribute, FloatAttribute)      // seconds
ATTRIBUTE(MagazineCapacityAttribute, IntAttribute)  // the shots left; its maximum is a full magazine
ATTRIBUTE(MovementSpeedAttribute, FloatAttribute)   // metres a second
ATTRIBUTE(RotationSpeedAttribute, FloatAttribute)   // the share of the remaining turn, a second
ATTRIBUTE(BulletsPerShotAttribute, IntAttribute)
ATTRIBUTE(DamagingBulletsLimitAttribute, IntAttribute)  // how many bullets of one shot can hurt
ATTRIBUTE(ImpactForceAttribute, FloatAttribute)
ATTRIBUTE(ImpactRadiusAttribute, FloatAttribute)
ATTRIBUTE(SpreadRadiusAttribute, FloatAttribute)
ATTRIBUTE(AOERadiusAttribute, FloatAttribute)  // of an explosion

// ---- EffectsTag: requests, each carried out and removed by its handler

ATTRIBUTE(AttackEffectAttribute, Attribute)
ATTRIBUTE(ShootEffectAttribute, Attribute)
ATTRIBUTE(MoveEffectAttribute, Attribute)
ATTRIBUTE(UseEffectAttribute, Attribute)
ATTRIBUTE(AlternativeUseEffectAttribute, Attribute)
ATTRIBUTE(RefreshEffectAttribute, Attribute)
ATTRIBUTE(ReloadEffectAttribute, Attribute)

// ---- EffectsTag: marks

ATTRIBUTE(DeathAttribute, Attribute)           // a dead unit, a projectile that is done
ATTRIBUTE(ImmortalEffectAttribute, Attribute)  // takes no damage
ATTRIBUTE(ShotDoHitAttribute, Attribute)       // the shot will reach its target
ATTRIBUTE(ReloadRequiredAttribute, Attribute)
ATTRIBUTE(AimEffectAttribute, Attribute)       // a weapon that is raised to the eye
ATTRIBUTE(ShineEffectAttribute, Attribute)     // a lamp that is on
ATTRIBUTE(CriticalEffectAttribute, Attribute)  // in DynamicsTag of an attack: a critical hit

// ---- VariablesTag: world places and directions

ATTRIBUTE(StartPositionAttribute, Vector3Attribute)
ATTRIBUTE(EndPositionAttribute, Vector3Attribute)
ATTRIBUTE(MovePositionAttribute, Vector3Attribute)
ATTRIBUTE(MoveDirectionAttribute, Vector3Attribute)
ATTRIBUTE(InputAxisAttribute, Vector3Attribute)

// ---- ParametersTag

ATTRIBUTE(SpawnPointAttribute, TransformAttribute)    // the muzzle of a weapon; where loot shows its item
ATTRIBUTE(RotationOffsetAttribute, Vector3Attribute)  // degrees
ATTRIBUTE(DurationAttribute, FloatAttribute)          // seconds that a status effect lasts
ATTRIBUTE(DamagePerSecondAttribute, FloatAttribute)   // of a status effect

// ---- DynamicsTag

ATTRIBUTE(StacksAmountAttribute, FloatAttribute)  // how often a status effect counts

}  // namespace game
