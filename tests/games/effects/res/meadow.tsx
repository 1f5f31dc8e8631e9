<?xml version="1.0" encoding="UTF-8"?>
<tileset name="meadow" tilewidth="32" tileheight="32">
 <image source="meadow.png" width="256" height="64"/>
</tileset>
